// DeathScreenNew: shows the lines, the unlocks and the buttons, one after another, in real time.
#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/run/time_offline.h"
#include "game/dungeon/usables/smelting.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/raid.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "game/items/item.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/result/unlocks.h"

using engine::realSeconds;
using engine::Ref;
using engine::Routine;
using engine::texts::translate;
using std::to_string;
using Line = DeathResultLine::ResultType;
using Outcome = DeathScreenNew::GameOverType;
using Prefs = FileBasedPrefs;
using Tracker = RaidSessionTracker;

namespace {

// Returns 0 if the item cannot be sold.
int proceedsOf(const Ref<SO_Item>& item) {
  const auto usable = engine::as<SO_ItemUsable>(item);
  if (!item || (usable && usable->passive)) return 0;
  return std::max(0, usable ? usable->PriceSellAll() : item->PriceSell());
}

// Removes unused items from home: they are still on their shelves there, and could be sold again.
void leaveOutShelves(std::vector<Ref<SO_Item>>& goods) {
  std::map<std::string, int> atHome;
  for (Ref<SO_Item>& item : goods) {
    const auto stack = engine::as<SO_ItemUsable>(item);
    if (!stack || stack->passive) continue;
    const std::string& name = stack->Name;
    int& left = atHome.try_emplace(name, Prefs::GetInt(name, 0) - 1).first->second;
    if (left <= 0) continue;
    left -= stack->count;
    item = {};
    if (left >= 0) continue;
    const auto found = SO_ItemUsable::Copy(stack);  // pieces found during the run
    found->count = -left;
    item = found;
  }
  std::erase(goods, nullptr);
}

// No bag is kept at home, so a second player's is sold, too.
std::vector<Ref<SO_Item>> goodsBroughtHome() {
  if (run_end::isTestPlay()) return {};
  std::vector<Ref<SO_Item>> goods;
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local()) {
    const auto carried = CraftingForgeUI::inventoryWithSlots(*hero);
    goods.insert(goods.end(), carried.begin(), carried.end());
    if (!KeptRaid::of(static_cast<int>(hero->charClass)).isSetAside()) continue;
    // A raid is waiting at home, with its own gear, so what the hero wears here cannot be kept.
    for (int place = worn::Ring1; place >= worn::Art3; --place)
      if (const auto item = worn::at(*hero, place)) goods.push_back(item);
    std::erase_if(goods, [](const auto& item) { return item && item->goesOntoShelf(); });
  }
  for (const auto& fire : engine::findAll<UO_ItemSmelting>()) {
    const auto things = fire->content();  // after a crash, they would be lost
    goods.insert(goods.end(), things.begin(), things.end());
  }
  std::erase_if(goods, [](const auto& item) { return item && item->isStillAtHome(); });
  leaveOutShelves(goods);
  return goods;
}

std::string receiptFor(const Ref<SO_Item>& item, int price) {
  std::string text = item->InGameTitle();
  if (const auto usable = engine::as<SO_ItemUsable>(item); usable && usable->count > 1)
    text += " (x" + to_string(usable->count) + ")";
  return text + ": <color=yellow>+" + to_string(price) + "</color>";
}

// Shows what a hero has achieved. Two players on one screen share one result for both.
class Tally {
 public:
  Tally(DeathScreenNew& screen, Ref<Character> hero)
      : screen_(screen),
        player_(hero->get<PlayerController>()),
        index_(Tracker::GetCharPrefsIndex(hero)),
        raidOnly_(
            (Tracker::IsSurvivalGameOver(screen.gameOverType) || GameManager::isOnPlayersMap()) &&
            Tracker::HasActiveBaseline(index_)) {}

  Routine showLines() {
    if (!raidOnly_ && killed(false).total() > killed(true).total())
      screen_.note(translate("UI/ResultLines/WholeJourney"));
    co_await showSkillPoints();
    co_await showKills();
    screen_.scroll->value(1);
    co_await showAmount(Line::CollectedCoins, Tracker::GetCoinsForResults(index_, raidOnly_));
    co_await showAmount(Line::CollectedGems, Tracker::GetGemsForResults(index_, raidOnly_));
    screen_.scroll->value(1);
    co_await showSale();
    co_await showFloors();
    screen_.scroll->value(0);
    co_await showScore();
  }

 private:
  bool isSkipped() const { return screen_._pressButton; }
  void forgetPress() { screen_._pressButton = false; }

  Routine show(Line line, std::string value, float seconds = 0.8f) {
    screen_.ShowResult(line, value);
    screen_.SFX_Main();
    co_await screen_.WaitFor(seconds);
  }

  // The popup's clip may never report its end, so the wait is limited.
  Routine waitForPopup(Line line, double atLeast) {
    co_await realSeconds(atLeast);
    const double limit = engine::time::unscaledNow() + 2;
    while (screen_.GetResult(line)->IsPopupShowed() && engine::time::unscaledNow() < limit)
      co_await engine::nextFrame();
  }

  void closePopup(Line line, int total) {
    if (isSkipped())
      screen_.ShowResult(line, to_string(total));
    else
      screen_.GetResult(line)->HidePopup();
  }

  Routine showAmount(Line line, int value) {
    forgetPress();
    if (value >= 1) co_await show(line, to_string(value));
  }

  Routine showSkillPoints() {
    using Statistics = CharacterStatisticDatabase;
    int gained = Statistics::GetValue_CurrentRaid(Statistics::StatisticTypes::skillPoints);
    int spent = 0;
    if (raidOnly_) {
      gained = 0;
      for (const Ref<Character>& hero : GameManager::Instance->Player_Local()) {
        gained += Tracker::GetSkillPointsGained(Tracker::GetCharPrefsIndex(hero));
        spent += Tracker::GetSkillPointsSpent(Tracker::GetCharPrefsIndex(hero));
      }
    }
    if (gained < 1 && spent < 1) co_return;
    co_await show(Line::SkillPoints,
                  to_string(gained) + (spent >= 1 ? " (-" + to_string(spent) + ")" : ""));
  }

  static Tracker::Kills killed(bool raidOnly) {
    Tracker::Kills all;
    for (const Ref<Character>& hero : GameManager::Instance->Player_Local())
      all += Tracker::GetKilledMobsForResults(*hero, Tracker::GetCharPrefsIndex(hero), raidOnly);
    return all;
  }

  Routine showKills() {
    using enum DeathResultPopup::PopupTypes;
    forgetPress();
    const Tracker::Kills all = killed(raidOnly_);
    if (all.total() <= 0) co_return;
    co_await show(Line::KilledMonsters, to_string(all.normal), 0.7f);
    const std::pair<DeathResultPopup::PopupTypes, int> ranks[] = {
        {killedMobs_upper, all.upper},
        {killedMobs_elite, all.elite},
        {killedMobs_champions, all.champions},
        {killedMobs_bosses, all.bosses}};
    int total = all.normal;
    for (const auto& [rank, count] : ranks) {
      if (count <= 0 || isSkipped()) continue;
      total += count;
      screen_.UpdateResultValue(Line::KilledMonsters, rank, total, count, true, true);
      screen_.SFX_Killed();
      co_await screen_.WaitFor(0.8f);
    }
    closePopup(Line::KilledMonsters, all.total());
    co_await screen_.WaitFor(0.2f);
  }

  Routine showSale() {
    forgetPress();
    if (screen_.soldItems.empty()) co_return;
    co_await show(Line::ItemsSell, "0", 0.4f);
    int total = 0;
    for (const Ref<SO_Item>& item : screen_.soldItems) {
      const int price = proceedsOf(item);
      if (price == 0) continue;
      screen_.SFX_Coins();
      total += price;
      screen_.GetResult(Line::ItemsSell)
          ->UpdateValues(receiptFor(item, price), item->Icon, "+" + to_string(total), false);
      if (!isSkipped()) co_await waitForPopup(Line::ItemsSell, 0.2);
    }
    closePopup(Line::ItemsSell, total);
    co_await screen_.WaitFor(0.8f);
  }

  Routine showFloors() {
    forgetPress();
    const GameManager& run = *GameManager::Instance;
    const bool isClear = run.floorWasCleared || run.mobsCount < 1;  // mobsCount includes the dead
    // `realDeep` counts a story's fifth floor only with the boss behind it. The ruins have no boss,
    // so one floor is missing there.
    const bool hadNoBoss = run.location == Locations::ruins && run.curDungLvl > 5;
    const int depth = Prefs::GetInt(keys::realDeep, 0) + hadNoBoss + isClear;
    int skipped = 0;
    const int sinceHome = Tracker::GetClearedFloorsForResults(*player_, index_, true, skipped);
    const int cleared = Tracker::GetClearedFloorsForResults(*player_, index_, raidOnly_, skipped) -
                        std::max(0, sinceHome - depth);
    if (cleared < 1) co_return;
    co_await show(Line::FloorsCleared,
                  to_string(cleared) + (skipped >= 1 ? " (+" + to_string(skipped) + ")" : ""));
  }

  Routine showScore() {
    forgetPress();
    screen_.SFX_Main();
    if (!GameManager::isEndless()) co_return;
    const int own = player_->GetScore();
    screen_.ShowResult(Line::Score, to_string(own));
    if (Prefs::GetInt(keys::ObsidianTowerMode, 0) != 0) co_await showModifiers(own);
    const int carried = std::max(0, Prefs::GetInt(keys::towerScoreOnStart, 0));
    const int total = (bonus_ != 0 ? scoreWithBonus(own, bonus_) : own) + carried;
    co_await showGain(Tracker::HasActiveBaseline(index_)
                          ? Tracker::GetRaidScorePopupValue(player_, index_, bonus_)
                          : carried,
                      total);
    const bool isRecord = GameManager::Instance->SaveLeaderboards(total);
    if (!isRecord) co_return;
    screen_.GetResult(Line::Score)
        ->ChangeTitle(screen_.LinesDatabase.at(Line::Score).baseString.text() +
                      " [<color=yellow>- " + translate("UI/ResultPopups/NewRecord") +
                      "! -</color>]");
  }

  Routine showModifiers(int own) {
    const TowerGame_ModsManager& tower = *GameManager::Instance->get<TowerGame_ModsManager>();
    if (tower.modifiersList.empty()) co_return;
    co_await screen_.WaitFor(0.6f);
    for (const Ref<TowerMod>& mod : tower.modifiersList) {
      if (isSkipped()) {
        bonus_ = tower.GetModifiersBonus();
        screen_.ShowResult(Line::Score, to_string(scoreWithBonus(own, bonus_)));
        co_return forgetPress();
      }
      bonus_ += mod->modScoreValue;
      co_await realSeconds(0.04);
      screen_.GetResult(Line::Score)
          ->UpdateValues(translate("Tower/Mods/mod_title_" + engine::enumName(mod->modType)) +
                             " <color=yellow>(+" + to_string(mod->modScoreValue) + "%)</color>",
                         mod->modIcon, to_string(scoreWithBonus(own, bonus_)), true);
      screen_.SFX_Score();
      if (!isSkipped()) co_await waitForPopup(Line::Score, 0.5);
    }
  }

  Routine showGain(int points, int total) {
    if (points <= 0) co_return screen_.ShowResult(Line::Score, to_string(total));
    screen_.GetResult(Line::Score)
        ->UpdateValues("<color=yellow>(+" + display::amountText(points) + ")</color>", {},
                       to_string(total), true);
    screen_.SFX_Score();
    co_await waitForPopup(Line::Score, 0.5);
  }

  DeathScreenNew& screen_;
  Ref<PlayerController> player_;
  int index_;
  bool raidOnly_;
  int bonus_ = 0;  // percent, from the tower's modifiers
};

// Whether gear was lost here. On player maps, none is: what heroes lost earlier is elsewhere.
bool leavesGearHere(Outcome outcome) {
  if (Tracker::IsSurvivalGameOver(outcome) || GameManager::isOnPlayersMap()) return false;
  return std::ranges::any_of(GameManager::Instance->Player_Local(), [](const auto& hero) {
    return !DeadCharacterData::placeOf(static_cast<int>(hero->charClass)).empty();
  });
}

Routine slowDown() {
  for (float scale = 0.8f; scale > 0.1f;) {
    scale -= 1.5f * engine::time::unscaledDelta() * (GameManager::isOnline() ? 1 : scale);
    setTimeOffline(std::max(scale, 0.f));
    co_await engine::nextFrame();
  }
}

}  // namespace

Routine DeathScreenNew::showResults() {
  co_await open();
  // The buttons must appear even after an error, as they are the only way out.
  try {
    Tally tally(*this, hero_);
    co_await tally.showLines();
    co_await showUnlocks();
  } catch (const std::exception& error) {
    engine::log::error(std::string("The result of the run: ") + error.what(), this);
  }
  co_await showButtons();
}

Routine DeathScreenNew::open() {
  GameManager& run = *GameManager::Instance;
  // Other open windows would cover this one, return to the game, or react to presses.
  if (display::isShown(run.ChestScreen)) ChestContainer::Instance->HideChest();
  display::putSettingsAway(run);
  if (run.screenState != GameManager::ScreenStates::PAUSE)
    run.ChangeState(GameManager::ScreenStates::GAME);
  display::show(run.PauseGO, false);
  display::show(run.InventoryGO, false);
  if (run.WarningPopup && run.WarningPopup->IsActive()) run.WarningPopup->Hide();
  if (const auto curtain = Fading::Instance; curtain && curtain->fadeImage->object().isActive()) {
    curtain->stopAllRoutines();
    curtain->start(curtain->FadeToClear());
  }
  if (CameraController::Instance) CameraController::Instance->Stop();
  std::string place = run.GetCurrentFloorName() + run.customTitleIDLocalized.text();
  // A player who has lost the connection is taken home, and should be told why.
  if (gameOverType == Outcome::ReturnToTheFortress && GameManager::isOnline())
    place += "  <size=20>" + translate("Network/UI/LinkLost") + "</size>";
  if (leavesGearHere(gameOverType))
    place += "  <size=20>" + translate("UI/ResultLines/GearStays") + "</size>";
  text_locationNameDeath->text(place);
  using Difficulty = DifficultySettings::Levels;
  const auto difficulty = Difficulty(DifficultySettings::GetDifficulty());
  if (difficulty == Difficulty::Inferno) text_locationNameDeath->colour = {1, 0, 0, 1};
  if (difficulty == Difficulty::Nightmare) text_locationNameDeath->colour = {1, 0, 1, 1};
  showKiller();
  if (gameOverType == Outcome::Death || gameOverType == Outcome::RaidDeath)
    co_await slowDown();
  else
    setTimeOffline(0.8f);
  co_await realSeconds(0.5);

  _pressButton = false;
  const float scale = engine::time::scale();
  run.ChangeState(GameManager::ScreenStates::DEATHSCREEN);
  setTimeOffline(scale);  // the game continues until the header has been read
  anim->set("ShowHeader", true);
  co_await WaitFor(2.5f);
  setTimeOffline(0);
}

static int worthOf(const std::vector<Ref<SO_Item>>& goods) {
  std::int64_t total = 0;
  for (const Ref<SO_Item>& item : goods) total += proceedsOf(item);
  return static_cast<int>(std::min<std::int64_t>(total, std::numeric_limits<int>::max()));
}

int DeathScreenNew::worthOfBag() { return worthOf(goodsBroughtHome()); }

void DeathScreenNew::sellBag() {
  GameManager& run = *GameManager::Instance;
  soldItems = goodsBroughtHome();
  const std::int64_t total = worthOf(soldItems);
  const std::int64_t room =
      std::int64_t(std::numeric_limits<int>::max()) - run.curMoney - std::max(0, run.moneyMod);
  run.curMoney += static_cast<int>(std::min(total, room));
  for (const Ref<Character>& hero : run.Player_Local()) hero->inventory.clear();
  run.SavePrefs();
}

Routine DeathScreenNew::showUnlocks() {
  _pressButton = false;
  std::vector<std::string> found;
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local())
    for (const std::string& id : hero->GetUnlocksProgress())
      if (!std::ranges::count(found, id)) found.push_back(id);
  if (found.empty()) co_return;
  co_await WaitFor(0.8f);
  const auto unlocks = findUnlocks(found);
  if (unlocks.empty()) co_return;
  display::show(UnlockProgress, true);
  const auto panel = UnlockProgress->get<engine::Animator>();
  for (const Ref<IUnlockData>& unlock : unlocks) {
    UnlockProgress->ShowUnlock(unlock);
    if (&unlock != &unlocks.front()) panel->trigger("Activate");
    co_await realSeconds(1.2);
    _pressButton = false;
    while (!_pressButton) co_await engine::nextFrame();
    UnlockProgress->PlaySFX_OnClick();
    panel->resetTrigger("Activate");
    panel->trigger("Stop");
    co_await realSeconds(0.5);
  }
  co_await realSeconds(0.2);
}

Routine DeathScreenNew::showButtons() {
  display::show(UnlockProgress, false);
  _isFinished = true;
  co_await WaitFor(1);
  show::menuSound(sfx_showButtons);
  anim->set("ShowButtons", true);
  GameManager& run = *GameManager::Instance;
  if (run_end::isTestPlay())
    run.ButLeave->object()
        .getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
        ->term = {"UI/Maps/Editor"};
  // With a raid waiting at home, a new start from here would replace it, so it is not offered.
  const bool isHome =
      Tracker::IsSurvivalGameOver(gameOverType) || KeptRaid::of(classOfLeader()).isSetAside();
  run.ButRes->interactable(GameManager::isOnPlayersMap() ||
                           (!isHome && Prefs::GetInt(keys::maxRaids, 0) > 3));
  const char* hint = !run.ButRes->interactable()
                         ? isHome ? "UI/ResultLines/AgainFromHome" : "UI/ResultLines/AgainLater"
                     : run.IsConnected() ? "UI/ResultLines/AgainAlone"
                                         : nullptr;
  aboutOtherTry->text(hint ? translate(hint) : "");
}
