#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/camera/screen_effects.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/run/scores.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/raid.h"
#include "game/flow/rest.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/maps/play.h"
#include "game/maps/play/death_rules.h"
#include "game/net/chat.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/run_events.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"
#include "game/ui/sheet/sheet.h"

using engine::as;
using engine::Ref;
using engine::texts::translate;
using Outcome = DeathScreenNew::GameOverType;
using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;

namespace {

using Kind = Statistics::StatisticTypesChilds;

void add(Kind type, int amount) { Statistics::AddValue_All(type, amount, false); }

}  // namespace

// --- The end of a run ---

void run_end::report(const GameManager& run, ProgressionStatus status) {
  const char* mode = Prefs::GetInt(keys::obsidianTowerEndless, 0) >= 1 ? "Tower"
                     : Prefs::GetInt(keys::Endless, 0) > 0             ? "Endless"
                                                                       : "Campaign";
  EventAnalyticsManager::SendProgress(
      status, mode, Prefs::GetString(keys::prevLocation, ""),
      run.BossArena ? std::string(engine::enumName(run.location)) : "Main",
      Prefs::GetInt(keys::curDeep, 1));
}

// An earlier save must not bring back things that are now sold, or lie with the hero's body.
void run_end::showResult(GameManager& run, Outcome outcome) {
  bankExperience(run);
  WaitingFloor::forgetAll();
  if (outcome == Outcome::Death) forgetKeptRaids(run);
  purse::collectMachineLoot();  // nobody can collect it later
  forgetSharedBag();            // the bag is sold or lost
  run.SavePrefs();              // now, so that a crash cannot undo it
  run.deleteKey = true;
  const bool isOfAll = outcome != Outcome::Finish;  // giving up only concerns the players here
  if (DeathScreenNew::Instance)
    DeathScreenNew::Instance->ShowDeathScreen(isOfAll ? run.playerList : run.Player_Local(),
                                              outcome);
}

// --- Leaving ---

namespace {

void forgetRaid() {
  GameManager::RemoveCurrentRaidData(true, false);
  if (KeyBinding::isSplitScreen()) GameManager::RemoveCurrentRaidData(true, true);
  Statistics::RemoveCurrentRaidData();
}

void activateHeroes(const std::vector<Ref<Character>>& heroes) {
  for (const Ref<Character>& hero : heroes) {
    display::show(hero, true);
    hero->setEnabled(true);
  }
}

void removeHeroes(GameManager& run, const std::vector<Ref<Character>>& heroes) {
  for (const Ref<Character>& hero : heroes) {
    hero->setEnabled(false);
    run.Player_Remove(hero);
    if (run.IsConnected())
      engine::net::destroy(&hero->object());
    else
      engine::destroy(Ref<engine::SceneObject>(&hero->object()));
  }
}

bool hasFloor(const GameManager& run) {
  const auto manager = GenerationManager::Instance;
  return run.locationType != LocationTypes::generatedDungeon ||
         (manager && manager->GEN && manager->GEN->floor && manager->GEN->floor->GetWidth() > 0);
}

const char* sceneAfterRun() {
  if (GameManager::isOnPlayersMap()) return run_end::isTestPlay() ? "EDITOR_Scene_New" : "Base";
  return Prefs::GetInt(keys::reloadDung, 0) == 1 ? "world" : "mainMenu";
}

}  // namespace

bool run_end::isTestPlay() {
  return GameManager::isOnPlayersMap() && Prefs::GetInt(keys::Editor_FromGameBrowser, 0) == 0;
}

void GameManager::ButtonLeave() {
  display::clickSound(*this);
  if (Prefs::GetInt(keys::tutorialCheck, 0) == 0) Prefs::SetInt(keys::tutorialCheck, 1);
  if (!returnToTheFortressMode && !KeptRaid::of(classOfLeader()).isSetAside()) forgetRaid();
  RaidSessionTracker::ClearAllLocalSessions(this);
  for (const Ref<engine::Button>& button : {ButLeave, ButRes})
    if (button) button->interactable(false);
  const auto heroes = Player_Local();
  activateHeroes(heroes);
  MinimapFowController::ClearSavedMinimap();
  SavePrefs();
  ExitPrefs();
  if (!heroes.empty() && hasFloor(*this)) WaitingFloor::forget(WaitingFloor::Save::Reserve);
  if (Fading::Instance) Fading::Instance->savePrefsOnLoad = true;
  removeHeroes(*this, heroes);
  if (CameraScreenFxService::Instance) CameraScreenFxService::Instance->ClearAll();
  if (engine::net::connected()) {
    engine::net::leave();  // the others continue without this player
    DestroyAllItems();
  }
  Fading::LoadScene(sceneAfterRun(), false, false, true);
  if (CustomCursorManager::Instance)
    CustomCursorManager::Instance->UpdateType(CustomCursorManager::CursorTypes::MainArrow);
}

namespace {

enum class Buttons { AsUsual, Swapped };  // Swapped: the gear is left behind

// Two players on one screen leave together, even if only one of them chose to.
std::string bothPlayersNote(const GameManager& run) {
  if (KeyBinding::localPlayerCount() == 1) return "";
  return run_end::formatNote(
      translate(run_end::leadsHome(run) ? "UI/Pause/BothGoHome" : "UI/Pause/BothGoHomeWithout"));
}

void ask(GameManager& run, const char* question, Buttons buttons, bool isLast,
         std::function<void()> onConfirm) {
  using engine::texts::upper;
  const bool canGoOn = !engine::net::isHost() && !run_end::leadsHome(run);
  const std::string cost =
      buttons == Buttons::Swapped
          ? DeadCharacterData::earlierGearWarning(KeyBinding::localPlayerCount())
          : "";
  run.WarningPopup->ShowWarning(translate(question) + bothPlayersNote(run) +
                                    run_end::formatNote(cost) + run_end::friendsNote(canGoOn),
                                upper(translate("UI/Warning/Cancel")),
                                upper(translate("UI/Warning/Confirm")), {}, std::move(onConfirm),
                                isLast, buttons == Buttons::Swapped);
}

}  // namespace

void GameManager::ButtonLeaveWarning() {
  if (run_end::isTestPlay()) return ButtonLeave();  // nothing can be lost
  if (location == Locations::tutorial)              // new players have nothing to lose yet
    return ask(*this, "UI/Pause/LeaveTutorial", Buttons::AsUsual, true, [this] { ButtonLeave(); });
  if (isOnPlayersMap())  // here, too, heroes keep what they have brought
    return ask(*this, "UI/Pause/LeaveMap", Buttons::AsUsual, true, [this] { FinishGame(); });
  if (location == Locations::_shop)
    return ask(*this,
               KeptRaid::of(classOfLeader()).isSetAside() ? "UI/Pause/ExitFromDungeon_BesideRaid"
                                                          : "UI/Pause/ExitFromDungeon_AtTrader",
               Buttons::AsUsual, true, [this] { FinishGame(); });
  ask(*this, "UI/Pause/ExitFromDungeon_WarningText", Buttons::AsUsual, false, [this] {
    ask(*this, "UI/Pause/ExitFromDungeon_WarningText2", Buttons::Swapped, true,
        [this] { FinishGame(); });
  });
}

// Asks before the bag is sold. With two players on one screen, the question opens in a pause menu,
// so that only the one who asked can answer it. On players' maps, the menu also stops the monsters.
void run_end::confirmGoingHome(GameManager& run) {
  if (isTestPlay()) return run.ReturnToTheFortress();  // nothing can be lost
  if (KeyBinding::localPlayerCount() > 1 || GameManager::isOnPlayersMap()) {
    run.ShowPauseMenu(KeyBinding::Instance->lastActivePlayer());
    if (run.screenState != GameManager::ScreenStates::PAUSE) return;  // the press has closed it
  }
  if (GameManager::isOnPlayersMap())
    ask(run, "UI/Pause/LeaveMap", Buttons::AsUsual, true, [&run] { run.ReturnToTheFortress(); });
  else
    run.ButtonLeaveWarning();
  if (run.screenState == GameManager::ScreenStates::PAUSE)
    run.WarningPopup->onCancel([&run] { run.Continue(); });
}

void GameManager::ButtonRestartDungeon() {
  if (const auto map = CustomMapManager::Current()) return map->RestartMap();
  Prefs::SetInt(keys::reloadDung, 1);
  for (const char* key :
       {keys::curGems, keys::NewItem, keys::clearsList, "clearFloors", keys::newDungeon})
    Prefs::SetInt(key, 0);
  ButtonLeave();
}

std::string run_end::formatNote(const std::string& text) {
  return text.empty() ? "" : "\n<size=19><color=#FFE08A>" + text + "</color></size>";
}

std::string run_end::friendsNote(bool canGoOn) {
  if (engine::net::peerCount() == 0) return "";
  return formatNote(translate(canGoOn ? "UI/Pause/FriendsGoOn" : "UI/Pause/FriendsGoHome"));
}

bool run_end::leadsHome(const GameManager& run) {
  // Includes inactive ones, since boss halls hide their exits until the boss is dead.
  return run.location == Locations::_shop ||
         !(engine::findFirst<UO_Stairs>(engine::SceneObject::Inactive::Include) ||
           engine::findFirst<UO_Move_to_Location>());
}

void GameManager::FinishGame() {
  // The question may still have been open when the others took this player home.
  if (finishGameConfirmed || DeathScreenNew::isOpen()) return;
  finishGameConfirmed = true;
  if (run_end::leadsHome(*this)) return ReturnToTheFortress();
  run_end::leaveGear(*this);
  run_end::report(*this, ProgressionStatus::Fail);
  SendAnalytics();
  run_end::showResult(*this, Outcome::Finish);
  // The equipment now lies on this floor, so a kept raid must not bring it home as well.
  run_end::forgetKeptRaids(*this);
  if (_isConnected) engine::net::leave();  // the others go on without this player
  Statistics::AddValue_All_Simple(Kind::heroesDied_leaved, false);
  SaveTimer();
}

// --- Coming home alive ---

namespace {

struct Sale {
  int all = 0, artifacts = 0, materials = 0, usables = 0;
};

void count(Sale& sale, const Ref<SO_Item>& item) {
  constexpr Kind byQuality[] = {Kind::itemsSell_rare0, Kind::itemsSell_rare1, Kind::itemsSell_rare2,
                                Kind::itemsSell_rare3, Kind::itemsSell_rare4};
  ++sale.all;
  if (const auto trash = as<SO_ItemTrash>(item)) {
    ++(trash->Artifact ? sale.artifacts : sale.materials);
  } else if (const auto equipment = as<SO_ItemEquip>(item)) {
    const auto quality = static_cast<int>(equipment->Quality);
    if (quality >= 0 && quality < std::ssize(byQuality)) add(byQuality[quality], 1);
  } else if (const auto usable = as<SO_ItemUsable>(item);
             usable && !usable->passive && Prefs::GetInt(usable->Name, 0) <= 1) {
    sale.usables += usable->count;
    sale.all += usable->count - 1;
  }
}

void countSale(const Character& hero) {
  try {
    Sale sale;
    for (const Ref<SO_Item>& item : CraftingForgeUI::inventoryWithSlots(hero)) count(sale, item);
    Statistics::AddValue_All(Statistics::StatisticTypes::itemsSell, sale.all, false);
    add(Kind::itemsSell_artifacts, sale.artifacts);
    add(Kind::itemsSell_crafting, sale.materials);
    add(Kind::itemsSell_usable, sale.usables);
  } catch (const std::exception& e) {
    engine::log::error(std::string("ReturnToTheFortress ERROR: ") + e.what());
  }
}

}  // namespace

void run_end::forgetKeptRaids(GameManager& run) {
  for (const Ref<Character>& hero : run.Player_Local())
    if (const KeptRaid raid = KeptRaid::of(static_cast<int>(hero->charClass));
        raid.isWaiting() && !raid.isSetAside())
      raid.forget();
}

// Shared floors are not saved. After a crash, players are at home with what is stored here, so this
// must be called whenever they give something away.
void run_end::keepSharedRaid(GameManager& run) {
  // The player began alone and lets others join: this is the same raid, not a second one.
  if (!run.IsConnected()) return forgetKeptRaids(run);
  const auto hero = soleHero();
  if (!hero || DeathScreenNew::isOpen()) return;
  WaitingFloor::forget(WaitingFloor::Save::Reserve);  // left over from returning to a floor
  const bool isBesideHisOwn = !KeptRaid::keep(hero->playerID());
  Prefs::SetInt(keys::sharedBag, DeathScreenNew::worthOfBag());
  Prefs::SetString(keys::sharedGear, isBesideHisOwn ? broughtFromShelves(*hero) : "");
  run.SavePrefs();
}

void run_end::forgetSharedBag() {
  Prefs::SetInt(keys::sharedBag, 0);
  Prefs::SetString(keys::sharedGear, "");
}

int run_end::bringSharedBagHome() {
  const int gold = std::max(0, Prefs::GetInt(keys::money)), bag = Prefs::GetInt(keys::sharedBag);
  if (bag > 0) Prefs::SetInt(keys::money, gold + std::min(bag, INT32_MAX - gold));
  putOntoShelves(Prefs::GetString(keys::sharedGear, ""));
  forgetSharedBag();
  return std::max(0, bag);
}

// Gives back things from fires and the smith, because nobody will come for them later.
void run_end::takeBackItemsInWork() {
  for (const auto& fire : engine::findAll<UO_ItemSmelting>()) fire->returnContents();
  if (CraftingForgeUI::Instance) CraftingForgeUI::Instance->Hide();
}

void run_end::leaveSharedRaid(GameManager& run) {
  bankExperience(run);
  takeBackItemsInWork();
  keepSharedRaid(run);
}

void GameManager::ReturnToTheFortress() {
  if (DeathScreenNew::isOpen()) return;
  run_end::takeBackItemsInWork();
  if (_isConnected && DungeonNetworkManager::Instance) {
    DungeonNetworkManager::Instance->StopNextFloor();
    GlobalEventListener_Dungeon::SendEvent_ReturnToTheFortress();
  }
  // Players who have lost the connection go home alone.
  run_end::showResult(*this,
                      engine::net::connected() ? Outcome::RaidEnd : Outcome::ReturnToTheFortress);
  SendAnalytics();
  returnToTheFortressMode = true;
  DungeonSaving::dropSavedRun();
  for (const Ref<Character>& hero : Player_Local()) {
    if (!KeptRaid::keep(hero->playerID()) && _isConnected)
      putOntoShelves(broughtFromShelves(*hero));
    countSale(*hero);
  }
  if (DeathScreenNew::Instance) DeathScreenNew::Instance->sellBag();
  SaveTimer();
  Statistics::AddValue_All_Simple(Kind::allRaids_withoutDeath, false);
  run_end::report(*this, ProgressionStatus::Complete);
  if (!SettingsManager::NeedVibration(false)) return;
  engine::input::phoneVibration(0.2f);
  KeyBinding::Vibrate(0.4f, 0.4f, false, KeyBinding::everybody);
}

void GameManager::RemoveCurrentRaidData(bool allLocations, bool splitScreenSecondPlayer) {
  RemoveCurrentRaidData(allLocations, classOfPlayer(splitScreenSecondPlayer ? 1 : 0));
}

void GameManager::RemoveCurrentRaidData(bool allLocations, int curChar) {
  allLocations ? KeptRaid::forgetAllOf(curChar) : KeptRaid::of(curChar).forget();
  if (curChar == int(CharacterClasses::HUNTER)) Prefs::SetInt(keys::hunterPreyMax, 0);
}

// --- Saving the results of a run ---

void GameManager::SavePrefs() {
  if (exitSaveDone || !awakeSucc || !startSucc) return;
  Prefs::SetInt(keys::money, curMoney + moneyMod);
  Prefs::SetInt(keys::curGems, curGems);
  for (int player = 0; player < KeyBinding::localPlayerCount(); ++player)
    if (const auto hero = Player_Mine(player); hero && !CharacterStatsManager::hasOpenPoints(*hero))
      Prefs::SetInt(keys::curPoints + std::to_string(static_cast<int>(hero->charClass)), hero->lvl);
  Prefs::ManualySave();
}

void GameManager::SaveCounters() {
  Prefs::SetInt(keys::counter_coins, coinsCounter);
  Prefs::SetInt(keys::counter_gems, gemsCounter);
  Prefs::SetInt(keys::counter_skillPoints, skillPointsCounter);
}

void GameManager::SaveTimer() {
  Statistics::AddValue_All(Statistics::StatisticTypes::timeInGame, engine::toIntNearest(timer / 60),
                           false);
  timer = 0;
}

namespace {

void saveScores(GameManager& run) {
  run.SaveScoreLocal(run.location, true);
  if (!AchievementsManager::IsSignedIn()) return;
  const auto hasFullBag = [](const Ref<Character>& hero) {
    return static_cast<int>(hero->inventory.size()) ==
           static_cast<int>(hero->invSize) + hero->inv_mod;
  };
  if (std::ranges::any_of(run.Player_Local(), hasFullBag))
    AchievementsManager::SendAchievement("full_bag");
  run.PlatformLeaderboards(run.location, true);
  for (const char* list : {keys::maxDeep, keys::maxRaids, keys::LvlUp, "KilledMonsters"})
    reportScore(list, Prefs::GetInt(list, 0));
}

}  // namespace

void run_end::bankExperience(GameManager& run) {
  for (const Ref<Character>& hero : run.Player_Local()) ::bankExperience(*hero);
}

void run_end::saveRestBonus(GameManager& run) {
  if (Prefs::GetInt(keys::bld_tavern, 0) <= 0) return;
  for (const Ref<Character>& hero : run.Player_Local()) {
    const auto rest = hero->BuffsGet(BuffTypes::XP_mod_rest);
    if (!rest) continue;  // offline, the hero keeps the saved rest; its end is stored when it comes
    TimePrefs::SaveRestBuffRemaining(static_cast<int>(hero->charClass), rest->timeReal() / 60);
  }
}

void run_end::countRaid() {
  Prefs::Increment(keys::maxRaids);
  const int depth = Prefs::GetInt(keys::realDeep, 0) + 1;
  if (depth > Prefs::GetInt(keys::maxDeep, 0)) Prefs::SetInt(keys::maxDeep, depth);
}

void GameManager::ExitPrefs() {
  if (exitSaveDone || !awakeSucc || !startSucc) return;
  run_end::countRaid();
  for (const char* key : {keys::NewItem, keys::clearsList}) Prefs::SetInt(key, 0);
  WaitingFloor::forget();
  SendAnalytics();
  engine::guarded("saving scores", this, [this] { saveScores(*this); });
  Prefs::SetInt(keys::curDeep, 1);
  for (const char* key : {keys::newDungeon, keys::realDeep, keys::FirstAwake})
    Prefs::SetInt(key, 0);
  run_end::saveRestBonus(*this);
  Prefs::ManualySave();
  exitSaveDone = true;
}

// --- Focus of the window ---

namespace {

bool ignoresFocus(const GameManager& run) {
  return ChatSystem::IsFocused() || DeathScreenNew::isOpen() || run.isCrossReviving ||
         display::isShown(run.SettingsGO) || display::isShown(run.CrystalShop());
}

void onFocusGained(GameManager& run) {
  if (!run.IsConnected()) {
    if (run.screenState == GameManager::ScreenStates::GAME && !PassiveSkillsUI::isActive())
      engine::time::scale(1);
    if (const auto curtain = Fading::Instance ? Fading::Instance->fadeImage : nullptr) {
      if (curtain->colour.a > 0.5f) run.ShowPauseMenu(false);
      curtain->colour = {0, 0, 0, 0};
    }
  }
  if (run.locationType == LocationTypes::generatedDungeon)
    MinimapFowController::ClearSavedMinimap();
  if (CameraController::Instance) CameraController::Instance->HardUpdatePositionAfterFocus();
}

void onFocusLost(GameManager& run) {
  if (Fading::isLeaving() || run.IsConnected()) return;
  if (run.AutoSave(false)) Prefs::ManualySave();
  // Perk cards already stop the time, and a pause menu behind them would take their focus.
  using States = GameManager::ScreenStates;
  if (!PassiveSkillsUI::isActive() && run.screenState != States::PAUSE) {
    if (display::isShown(run.ChestScreen)) {
      ChestContainer::Instance->HideChest();
      display::show(run.ChestScreen, false);  // at once, or it would react to Escape
    }
    if (KeyBinding::Instance) KeyBinding::Instance->lastActivePlayer(0);
    run.ChangeState(States::PAUSE);
  }
  Prefs::SaveOnExit();
}

}  // namespace

void GameManager::focusChanged(bool focused) {
  try {
    if (ignoresFocus(*this)) return;
    if (focused)
      onFocusGained(*this);
    else
      onFocusLost(*this);
  } catch (const std::exception& e) {
    engine::log::error(std::string("ERROR (OnApplicationFocus): ") + e.what());
  }
}

void GameManager::quitting() {
  // If a window ignored the loss of focus, the floor has not been saved yet.
  const bool isUnsaved = ignoresFocus(*this);
  if (isCrossReviving) stopAllRoutines();  // a hero being raised by a Cross of Life gets up at once
  if (!Fading::isLeaving() && !IsConnected() && isUnsaved) AutoSave(false);
  if (!Fading::isLeaving() && IsConnected()) run_end::leaveSharedRaid(*this);
  SaveTimer();
  SavePrefs();
  if (deleteKey) ExitPrefs();
  Prefs::SaveOnExit();
}

// --- Small steps ---

void GameManager::SetCurDungLvlIfCan(int lvl) {
  if (!Instance) return;
  Instance->curDungLvl = lvl;
  // The screen may be visible before a guest's game knows the depth.
  if (const auto hud = PlayerInputManager::Instance)
    display::write(hud->floorTitle, Instance->GetCurrentFloorName());
}

void GameManager::Continue() {
  display::clickSound(*this);
  ChangeState(ScreenStates::GAME);
}

void GameManager::ClearAllPrefs() { Prefs::DeleteAll(); }
