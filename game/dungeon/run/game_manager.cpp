/*
 * Holds the state of a floor and keeps it running. created() settles the network role, difficulty
 * and saved values on which later steps rely, and started() then begins the run, music, light and
 * title. Afterwards frame() moves waiting money into the purse and refreshes the display, while
 * physicsStep() ticks the monsters and the registered listeners. If there is no hero at the start,
 * frame() keeps looking for one in games that are not connected, and begins the run then. The
 * names of floors are composed here too, for titles, menu and save button.
 */
#include "game/dungeon/run/game_manager.h"
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/camp/people/quests.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/monster_level.h"
#include "game/dungeon/run/fixed_update.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/places.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/tower/tower_run.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/music.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/maps/play.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/lobby/token.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(GameManager, location, locationType, BossArena, BossArenaViewDistanceMod,
          bossArenaMinPosition, bossArenaGridSize, ShowLocationTitle, petsCanTeleport,
          customTitleID, customTitleIDLocalized, customOnClearLocalized, customTitleShowedDelay,
          locationManager, curDungLvl, curBossLvl, _towerModifier, veterans, timeFloorStart, timer,
          WG, playerList, mouseWorldPosition, mobsAI, mobsGo, mobsGoAlt, mobsCount,
          activeAiSwitcher, mobCountText, dropCoins, dropOnThisFloor, chanceGenerate, allItems,
          activeLoot, floorWasCleared, autoClearFloor, ratLairEntranceAmbushFired, StairsArrow,
          BluePortal_Template, sfx_openPortal, ShowLevelClearedSound, screenState, setState,
          stateChangeDelay, pauseMenuDelay, _lockGamepadInput, tempUiLayers, _crystalShop, PauseGO,
          PauseMenuContainer, DefPause, InventoryGO, SettingsGO, TextBox, TextBoxText,
          helpTalbe_Image, ChestScreen, HiringScreen, WarningPopup, WarningConsumable,
          popup_NewUnlocked, canvas_menu, BlackScreen, ButLeave, ButRes, ButtonExitAndSave,
          locationName, locationCleared, rightBar, PetUI, Inventory, InvTabs, CSM, passiveSkillsUI,
          questManagerUI, PIM, curMoney, moneyMod, moneyDefault, curGems, GemsMod, gemsDefault,
          nextMoney, showGems, gemGo, gemsIcon, curMoneyText, moneyModText, moneyModAnim,
          curGemsText, gemsModText, gemsModAnim, coinsCounter, gemsCounter, skillPointsCounter,
          collect_gold_counter, collect_gems_counter, spend_gold_counter, spend_gems_counter,
          HelloWorldGo, rich_clearProgress, rich_clears_prev, rich_clears_next, clearProgress_bg,
          clearProgress_fill, showCustomTxtButton, deathOnce, isCrossReviving,
          returnToTheFortressMode, autoSaveEnabled, autoSaveEDITOR, deleteKey, exitSaveDone,
          finishGameConfirmed, needShowPerksScreen, _perkShowProcess, hiringPet, oldTab,
          UseStairsSFX, ShowFloorNameSound, ShowQuestNameSound, sfx_showUI, sfx_OnClearProgress,
          sfx_OnClearProgressNotFull, CAMERA, AttackDebuff, debuff_PoisonDeafult,
          debuff_PertDeafult, deadBodyCounter, BonusChestBuff, doorObj, DarknessTemplate,
          DarknessObject, ButtonLeave, ButtonLeaveWarning, ButtonRestartDungeon, ButtonResurrect,
          Ressurect, ButtonSaveAndExitWarning, ButtonSaveAndExit, Continue, ClearAllPrefs,
          HelloWorldClose, HiringBuy, HiringBuyForGems, HelpClose, ShowSettings, ShowHiringScreen,
          ChangeLang, OpenDoor)

engine::Ref<GameManager> GameManager::Instance;

GameManager::GameManager() = default;

GameManager::~GameManager() = default;

namespace {

using Inactive = engine::SceneObject::Inactive;

// Guests get the host's difficulty. Players' maps are equally difficult for everybody.
int chosenDifficulty() {
  if (GameManager::isOnPlayersMap()) return 0;
  // Without a room, or if its token is not there, the player's own setting is used.
  const auto room = engine::net::isClient() ? RoomProtocolToken::current() : nullptr;
  return room ? room->difficulty : FileBasedPrefs::GetInt(keys::difficulty);
}

// On the first floor, notes what the hero has, so that the result can show what the run has gained.
void beginRun(GameManager& run) {
  // newDungeon stays 1 for the rest of the run, so later floors return here and keep the values
  // noted at the start. LoadPrefs must have run before, because curMoney is noted as it stands.
  if (FileBasedPrefs::GetInt(keys::newDungeon) != 0) return;
  if (const auto hero = heroOfLeader()) FileBasedPrefs::SetInt("skillsDefault", hero->lvl);
  run.moneyDefault = run.curMoney;
  run.curGems = run.gemsDefault = FileBasedPrefs::GetInt(keys::gems);
  FileBasedPrefs::SetInt("moneyDefault", run.curMoney);
  FileBasedPrefs::SetFloat(keys::lastRecipeTime, 0);
  FileBasedPrefs::SetInt(keys::newDungeon, 1);
}

// Takes over heroes who came from another scene or were created by other code.
void welcomeHeroes(GameManager& run) {
  // Comes before the loop so that new heroes are in playerList when it is walked.
  run.CheckNewPlayers();
  for (const auto& one : run.playerList) {
    if (!one) continue;
    if (one->initialed) one->EquipCheckDefaults();  // a shield may still have been flying
    if (const auto control = one->get<PlayerController>()) control->ResetLastStablePosition();
  }
  const auto hero = heroOfLeader();
  if (!hero) return;
  const auto controller = hero->get<PlayerController>();
  if (controller && run.location == Locations::_shop) controller->LoadPets();
  // Places the camera at the leader without a slow approach. Boss arenas are left out.
  if (!run.BossArena && CameraController::Instance)
    CameraController::Instance->HardUpdatePosition(hero->object().position());
}

// A camera that came from another scene is kept and only switched on, so there are never two made
// here.
void makeCamera(const GameManager& run) {
  if (!CameraController::Instance && run.CAMERA) engine::spawn(run.CAMERA);
  if (CameraController::Instance) CameraController::Instance->setEnabled(true);
}

// Hides windows that a scene leaves open until they are needed.
void hideWindows(GameManager& run) {
  run.showCustomTxtButton = false;
  display::show(run.TextBox, false);
  // The parent is hidden, because the image is only a part of the help window.
  if (run.helpTalbe_Image) display::show(run.helpTalbe_Image->object().parent(), false);
  display::show(run.WarningPopup, false);
  display::show(run.WarningConsumable, false);
  display::show(run.ChestScreen, false);
  run.ClearProgressUI();
}

void findParts(GameManager& run) {
  run.PIM = run.get<PlayerInputManager>();
  // Inactive objects are searched too, since bars that are hidden at the start would not be found
  // otherwise.
  run.rightBar = run.object().getInChildren<UI_RightTopBar>(Inactive::Include);
  run.PetUI = run.object().getInChildren<PetUI_container>(Inactive::Include);
  if (run.moneyModText) run.moneyModAnim = run.moneyModText->get<engine::Animator>();
  if (run.gemsModText) run.gemsModAnim = run.gemsModText->get<engine::Animator>();
}

}  // namespace

// --- Beginning ---

void GameManager::created() {
  Instance = this;
  findParts(*this);
  veterans = FileBasedPrefs::GetInt(keys::bld_veterans);
  // Both network values must be known before LoadPrefs, which uses them to decide whether the
  // depth is read from the player's own save.
  _isConnected = engine::net::connected();
  _isServer = engine::net::isHost();
  // The stored number is forced into 0 to 2 before it becomes an enum value. This has to happen
  // before names are written, because they can carry a suffix for the difficulty.
  actualDifficulty = DifficultySettings::Levels(std::clamp(chosenDifficulty(), 0, 2));
  // Must come before the arena check and welcomeHeroes below, which both use
  // CameraController::Instance.
  makeCamera(*this);
  UpdateTranslation();
  hideWindows(*this);
  LoadPrefs();
  display::show(SettingsGO, false);
  // The time is noted anew at each start until FirstAwake is set elsewhere.
  if (FileBasedPrefs::GetInt(keys::FirstAwake) == 0)
    FileBasedPrefs::SetFloat("FirstAwakeTime", engine::time::nowSeconds());
  if (BossArena) {
    // An arena lays out its own walking grid here, from the size set in the scene, with fractions
    // cut off.
    WG = get<WorldGrid>();
    if (WG)
      WG->InitGrid(engine::toIntTowardZero(bossArenaGridSize.x),
                   engine::toIntTowardZero(bossArenaGridSize.y));
  } else if (CameraController::Instance) {
    CameraController::Instance->controled = true;
  }
  FileBasedPrefs::SetInt(keys::reloadDung, 0);
  welcomeHeroes(*this);
  _towerModifier = TowerMapManagerUI::modifier();
  awakeSucc = true;
}

void GameManager::started() {
  // If there is no hero yet, frame() does this later. beginRun ignores a second call, so both
  // places may try.
  if (hasHero()) beginRun(*this);  // the floor has created the heroes by now
  UpdateLighting();
  InitializeMultiplayer();
  InitializeMusic();
  display::show(InventoryGO, false);
  display::write(locationName, display::floorTitle(*this, true));
  ChangeState(ScreenStates::GAME);
  // Drops the mark of the previous floor, which countFloor would otherwise read when this one is
  // left.
  FileBasedPrefs::SetInt(keys::thisIsClear, 0);
  // The start of the 45 seconds that reportCleanFloor measures, so the time before the title
  // appears counts as well.
  timeFloorStart = engine::time::nowSeconds();
  later("StartInv1", 1, [this] { StartInv1(); });
  if (SettingsManager::NeedVibration(false))
    KeyBinding::Vibrate(0.4f, 0.15f, false, KeyBinding::everybody);
  coinsCounter = FileBasedPrefs::GetInt(keys::counter_coins);
  gemsCounter = FileBasedPrefs::GetInt(keys::counter_gems);
  skillPointsCounter = FileBasedPrefs::GetInt(keys::counter_skillPoints);
  if (questManagerUI) questManagerUI->Initialize();
  // Set last. Until then, OpenPortalToStairs makes its portals without a sound.
  startSucc = true;
}

bool GameManager::isEndless() { return FileBasedPrefs::GetInt(keys::Endless) == 1; }

bool GameManager::isTower() { return FileBasedPrefs::GetInt(keys::ObsidianTowerMode) == 1; }

GameManager::InputTypes GameManager::inputType() { return SettingsManager::input_type(); }

engine::Ref<QuestManager> GameManager::QM() { return QuestManager::Instance; }

void GameManager::LoadPrefs() {
  curMoney = FileBasedPrefs::GetInt(keys::money);
  if (!_isConnected || _isServer) {  // a guest gets the depth from the host
    curDungLvl = FileBasedPrefs::GetInt(keys::curDeep, 1);
    // A stored depth outside 1 to deepestFloor is moved to the nearest limit and written back, so
    // a 0 becomes 1 in the save as well. A valid one is not written.
    if (const int possible = std::clamp(curDungLvl, 1, deepestFloor); possible != curDungLvl)
      FileBasedPrefs::SetInt(keys::curDeep, curDungLvl = possible);
    // Outside arenas no boss is searched for, and the level becomes 0.
    const auto boss = BossArena ? engine::findFirst<BossAI>() : engine::Ref<BossAI>();
    const auto creature = boss ? boss->get<Creature>() : engine::Ref<Creature>();
    curBossLvl = creature ? creature->lvl : 0;
  }
  // gemsDefault is renewed with each load, while moneyDefault is set in beginRun alone.
  curGems = gemsDefault = FileBasedPrefs::GetInt(keys::gems);
  ChangeLang(FileBasedPrefs::GetInt(keys::lang));
}

void GameManager::InitializeMultiplayer() { start(InitMultiplayerCoroutine()); }

namespace {

// Marks the game as running in the lobby's list.
void announceStart() {
  const auto token = RoomProtocolToken::current();
  // The token remembers the start, so the session is updated once and not again on each later
  // floor.
  if (!token || token->gameWasStarted) return;
  token->gameWasStarted = true;
  engine::net::updateSession(token);
}

}  // namespace

engine::Routine GameManager::InitMultiplayerCoroutine() {
  // Not `_isConnected`: a run can be opened to others after it has begun.
  if (!engine::net::connected() || !GenerationManager::Instance) co_return;
  // The generator is looked up anew in each step, because it may disappear during the wait, which
  // then ends as well.
  while (GenerationManager::Instance && !GenerationManager::Instance->WasGenerated())
    co_await engine::nextPhysicsStep();
  // Only the host marks the session as started, but the raid is kept for guests too.
  if (engine::net::isHost()) announceStart();
  run_end::keepSharedRaid(*this);
}

// --- Music and light ---

void GameManager::InitializeMusic() {
  const auto music = MusicController::Instance;
  if (!music) return;
  using State = MusicController::MUSIC_STATE;
  music->enableMute = location != Locations::_ambush;
  const WorldPlace* crossed = WorldPlace::ofHall(location);
  // The hall of a boss starts with boss music, unless that boss is marked as beginning quietly.
  // The switch below can still replace this choice.
  State state = crossed && !crossed->boss->beginsQuietly ? State::BOSS : State::DUNGEON;
  switch (location) {
    case Locations::altarBoss:
      state = State::BOSS;
      break;
    case Locations::_shop:
    case Locations::town:
      state = State::CAMP;
      break;
    case Locations::_ambush:
      state = State::AMBUSH;
      break;
    case Locations::subloc_undeadTomb:
    case Locations::subloc_beastLair:
    case Locations::subLocMini_ratLair:
      state = State::SUBLOC;
      break;
    // The tutorial tries its own list first. If that has produced a clip, nothing more is done,
    // otherwise the music of the main menu steps in.
    case Locations::tutorial:
      music->ChangeStateEvent(music->musicList_EVENTS_tutorial);
      music->Init();
      if (music->curClip != -1) return;
      state = State::MAIN_MENU;
      break;
    default:
      break;
  }
  // If the right kind of music is already playing, it goes on across the change of floor instead
  // of starting again.
  if (state == music->MusicState && music->curClip != -1) return;
  if (!SettingsManager::Instance) return;
  music->ChangeState(state);
  music->Init();
}

void GameManager::UpdateLighting() {
  const auto camera = CameraController::Instance;
  // The darkness is made in one of two ways. With lighting enabled, an opaque black ambient colour
  // is enough. Without it, the ambient is transparent and a dark object covers the view, which is
  // spawned when first needed and afterwards only shown or hidden.
  if (TowerMod::isActive(TowerMod::ModTypes::Darkness)) {
    const bool light = SettingsManager::vid_light();
    if (!light && !DarknessObject && DarknessTemplate)
      DarknessObject = engine::spawn(DarknessTemplate);
    display::show(DarknessObject, !light);
    if (camera) camera->UpdateLightingAmbient({0, 0, 0, light ? 1.f : 0.f});
    return;
  }
  if (!GenerationManager::Instance || !camera) return;
  const engine::Colour ambient = GenerationManager::Instance->cameraAmbient;
  // A colour of four zeros leaves the camera's ambient light as it is.
  if (ambient != engine::Colour{0, 0, 0, 0}) camera->UpdateLightingAmbient(ambient);
}

// --- Names of the floor ---

namespace {

std::string difficultySuffix(const GameManager& run) {
  // Limited to generated places with a number up to 100. Normal difficulty has no suffix either,
  // so it uses the plain title.
  const bool own = run.IsGeneratedLocation() && static_cast<int>(run.location) <= 100 &&
                   run.actualDifficulty != DifficultySettings::Levels::Normal;
  return own ? "_" + engine::texts::lower(engine::enumName(run.actualDifficulty)) : "";
}

std::string titleOf(const std::string& place) {
  return engine::texts::tryTranslate("Locations/Titles/" + place).value_or("");  // some have none
}

// The first source that is set decides: the title of a player's map, then the ID set in the scene,
// then the location with its difficulty. An ID without a translation gives an empty title and does
// not fall back to the location.
std::string placeTitle(const GameManager& run) {
  const auto map = CustomMapManager::Current();
  if (map && !map->title.empty()) return map->title;
  if (!engine::texts::isBlank(run.customTitleID)) return titleOf(run.customTitleID);
  return titleOf(engine::enumName(run.location) + difficultySuffix(run));
}

}  // namespace

std::string display::floorTitle(const GameManager& run, bool quiet) {
  const std::string title = placeTitle(run);
  // Arenas and places that are not generated dungeons have no floor number, so just the title is
  // shown.
  if (run.BossArena || run.locationType != LocationTypes::generatedDungeon) return title;
  const std::string level = engine::texts::translate("UI/Words/LvlShort");
  return title + " " + (quiet ? nounInside(level) : level) + std::to_string(run.curDungLvl);
}

// A place without its own name is called after the floor that leads there.
std::string GameManager::GetCurrentFloorName() {
  const std::string scene = FileBasedPrefs::GetString(keys::loc, "");
  // The scene name must be longer than the six characters that are cut off below. A name of ten
  // characters leaves its last four as the key of the title.
  if (!placeTitle(*this).empty() || scene.size() <= 6) return display::floorTitle(*this, false);
  const std::string title = titleOf(scene.substr(6) + difficultySuffix(*this));
  // The line break lets more text follow under the title. If there is no title, the colon is left
  // out too.
  return title.empty() ? title : title + ":\n";
}

// Tries the saved scene first and then the one before it, and takes the first that is a known
// place. If neither is, the shop is returned.
Locations GameManager::GetLocation() {
  // If the camp was saved, `loc` is the camp itself, and `prevLocation` the floor before it.
  for (const char* key : {keys::loc, keys::prevLocation})
    if (const WorldPlace* place = WorldPlace::find(FileBasedPrefs::GetString(key, "")))
      return place->location;
  return Locations::_shop;
}

void GameManager::UpdateTranslation() {
  if (PIM && PIM->initialized) {
    display::write(PIM->floorTitle, GetCurrentFloorName());
  }
  if (screenState == ScreenStates::PAUSE) display::describePause(*this);
  if (!ButtonExitAndSave) return;
  using engine::texts::translate;
  std::string caption = engine::texts::upper(translate("UI/Warning/ExitSave"));
  // Saving on exit is possible on generated dungeon floors that are not arenas, and in the shop as
  // an exception. Elsewhere the button explains this in a second line and is switched off, and
  // nothing here switches it on again.
  const bool cannotSave = (BossArena || locationType != LocationTypes::generatedDungeon) &&
                          location != Locations::_shop;
  if (cannotSave) {
    caption += "\n<size=18><color=GREY>" +
               engine::texts::lower(translate("UI/Warning/ExitSaveBossArena")) + "</color></size>";
    ButtonExitAndSave->interactable(false);
  }
  display::write(ButtonExitAndSave->object().getInChildren<engine::Label>(Inactive::Include),
                 caption);
}

// --- Every frame ---

namespace {

// Counts in steps, which are larger for large sums.
void count(int& waiting, int& shown, int largest) {
  // Works in both directions: a waiting 250 with a limit of 25 moves 25, and -3 with a limit of 1
  // moves -1. What leaves `waiting` is added to `shown`, so their sum stays the same.
  const int step = std::clamp(waiting, -largest, largest);
  waiting -= step;
  shown += step;
}

void countPurse(GameManager& run) {
  // Until this moment a new amount stays visible beside the purse before it is counted in.
  if (engine::time::nowSeconds() <= run.nextMoney) return;
  const int gold = std::abs(run.moneyMod);
  // Above 100, a tenth moves per frame: 250 moves 25, then 225 moves 22. From 100 downwards it is
  // one coin per frame, so the end of the count can be followed.
  count(run.moneyMod, run.curMoney, gold > 100 ? gold / 10 : 1);
  count(run.GemsMod, run.curGems, 1);
}

// A change of 0 is hidden by the animator, or here if there is none.
void showPurse(GameManager& run) {
  display::write(run.curMoneyText, display::amountText(run.curMoney));
  display::write(run.moneyModText, display::signedAmountText(run.moneyMod));
  if (!run.moneyModAnim)
    display::show(run.moneyModText, run.moneyMod != 0);
  else if (run.moneyModAnim->isActiveAndEnabled())
    run.moneyModAnim->set("Up", run.moneyMod != 0);

  // Gems are shown when asked for, and in any case while a change is being counted.
  const bool gems = run.showGems || run.GemsMod != 0;
  display::show(run.gemsIcon, gems);
  display::show(run.curGemsText, gems);
  display::show(run.gemsModText, run.gemsModAnim ? gems : run.GemsMod != 0);
  if (run.gemsModAnim) run.gemsModAnim->set("Up", run.GemsMod != 0);
  display::write(run.curGemsText, display::amountText(run.curGems));
  display::write(run.gemsModText, display::signedAmountText(run.GemsMod));
}

void showMonstersLeft(const GameManager& run) {
  // Arenas pass 0, which blanks the text and hides its frame. Elsewhere 3 monsters left of 12 read
  // "3/12".
  const std::size_t left = run.BossArena ? 0 : run.mobsGo.size();
  display::write(run.mobCountText,
                 left > 0 ? std::to_string(left) + "/" + std::to_string(run.mobsCount) : "");
  if (run.mobCountText) display::show(run.mobCountText->object().parent(), left > 0);
}

}  // namespace

void GameManager::frame() {
  // Repeated in each frame until a hero is there, and only outside network games.
  if (!_isConnected && !hasHero()) {
    welcomeHeroes(*this);
    if (hasHero()) beginRun(*this);
  }
  countPurse(*this);
  showPurse(*this);
  showMonstersLeft(*this);
  display::readMenuButtons(*this);
  display::reserveWindows(*this);
}

// --- Every physics step ---

namespace {

bool shouldTick(const AIController& ai, bool connected) {
  if (!ai.object().isActiveInHierarchy() || !ai._enableAI) return false;
  // The type is examined on players' maps alone. There, a boss ticks here only if it is marked as
  // a hero and its fight has started.
  const auto* boss = GameManager::isOnPlayersMap() ? dynamic_cast<const BossAI*>(&ai) : nullptr;
  if (boss && !(boss->isHero && boss->FightStarted))
    return false;  // has its own step, or is still in its den
  // In a network game, a creature is moved here only if NetConfirm agrees, and one without a
  // creature is skipped.
  return !connected || (ai._creature && ai._creature->NetConfirm());
}

// A creature may leave the list during its tick. Then the next one has taken its index.
void tickMonsters(GameManager& run) {
  auto& list = run.mobsAI;
  for (std::size_t i = 0; i < list.size();) {
    const engine::Ref<AIController> ai = list[i];
    if (ai && shouldTick(*ai, run._isConnected))
      engine::guarded("a creature's step", ai.get(), [&] {
        if (ai->_creature) ai->_creature->FixedUpdateTick();
        // The creature's own tick may have removed or destroyed it, so its place in the list is
        // checked again before its AI goes on.
        if (ai && i < list.size() && list[i] == ai) ai->FixedUpdateTick();
      });
    // Moves on only if the same entry is still at this index. If B leaves A, B, C during its tick,
    // C is now at index 1 and comes next instead of being skipped. Handles are compared, so an
    // entry whose object is gone is passed over and does not stop the loop.
    if (i < list.size() && list[i].handle() == ai.handle()) ++i;
  }
}

}  // namespace

void GameManager::physicsStep() {
  if (activeAiSwitcher) tickMonsters(*this);
  // Monsters tick in every second step, so with the usual step of 0.02 seconds they act 25 times
  // per second. Listeners are called in each step.
  activeAiSwitcher = !activeAiSwitcher;
  const auto listeners = _fixedUpdateList;  // a copy, because listeners may come and go meanwhile
  // A listener that leaves the list during this loop is still called in this step if it exists.
  // One that joins waits for the next step.
  for (const engine::Ref<IFixedUpdate>& listener : listeners)
    if (listener)
      engine::guarded("physics step", engine::life::find(listener.handle()),
                      [&] { listener->FixedUpdateFunction(); });
  // Adds game time, so the timer stands still during a pause and runs slower in slow motion.
  if (engine::time::scale() > 0) timer += engine::time::step();
}

// --- End ---

void GameManager::DestroyAllItems() {
  for (const engine::Ref<ItemDrop>& item : allItems)
    if (item) {
      // The item's tween is stopped first, so that it does not go on with an object that is being
      // destroyed.
      engine::tween::kill(item);
      const engine::Ref<engine::SceneObject> drop = &item->object();
      // Items that are not shared are destroyed locally. Shared ones are destroyed through the
      // network by the side that decides over them, and the others merely forget them when the
      // list is cleared.
      if (!engine::net::isShared(*drop))
        engine::destroy(drop);
      else if (engine::net::decides(*drop))
        engine::net::destroy(drop);
    }
  allItems.clear();
  // Stops tweens of the whole game and not just those of items, so messages and windows that are
  // still moving stop as well.
  engine::tween::killAll();
}

// Raises the number in memory, which started() loaded from the preferences. Nothing is saved here.
void GameManager::AddLvl() { ++skillPointsCounter; }
