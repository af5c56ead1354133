/*
 * Opens the fortress after a run, decides which window is in front, and sends gamepad presses to
 * it. created() fills the button list, books money still owed and resets the run's keys; started()
 * then launches open(), which saves progress before it removes what the last run left. Each frame,
 * GetCurrentState picks one window, and the buttons of the fortress itself are read if none is in
 * front. The selected building's index links the building list, the button list and the gamepad's
 * focus.
 */
#include "game/camp/fortress/base_manager.h"

#include "engine/core/date.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/camp/fortress/base_screen_unlock.h"
#include "game/camp/fortress/building.h"
#include "game/camp/people/dialogue_view.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/rest.h"
#include "game/flow/tutorials/tutorial_mask.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/hud/counters.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/kit/split_screen_canvas.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"

RECORD(BaseManager::BaseManager_StateObjects, go_HelpScreen, go_ChangelogScreen, go_SettingsScreen,
       go_StoreInvite, go_QuestsScreen, go_BestiaryScreen, go_CommunityScreen,
       go_BackendCloudWarning, go_BackendScreen, go_ExitWarning, go_UnlocksScreen)
COMPONENT(BaseManager, buildingsDB, butImageClosed, butImageOpened, butImageOpened_CanBuild,
          GrayscaleUI, buildingsScroll, UnlocksScreen, sfx_selectBuilding, sfx_upgradeChange,
          guildText, nameText, levelText, descText, updText, BuildDescr, iconImage, updBtn_prev,
          updBtn_next, butUpgradeBuilding, butBuyText, butPriceText, btn_dialogueActivate,
          txt_coins, txt_gems, btnGold, imgGold, imgGold_badWiFi, txtGold, goldGo, canvasGO,
          coinsGamepadIcon, sfx_getGold_Success, sfx_getGold_Fail, spawnInterval, maxGoldTime,
          QuestGO_Template, QuestsContainer, QuestsListObject, NewQuestGo, CompleteGo,
          def_dailyQuestClose, EverydayQuestDayText, QuestDailyProgress, StateObjects, btn_next,
          loadSave, LoadGameWarning, LoadGameNotFoundWarning, SaveGameCompleteWarning,
          bestiaryButton, bestiaryButtonText, Changelog, tmp_message, warningPopup, deleteProgress,
          VN_dialogues, TutorialMask, UI_effect, sfx_nextCharacters, communityPages, ButBuy,
          pressBuy, UpgText_Next, UpgText_Prev, Btn_DialogueActivate, GetCurGold, OpenSettings,
          ButResetAll, ButtonShowExitWarning, ButNext, ComunityConfirm, ShowAchievements,
          ShowLeadership, Btn_LocalLoad, LocalSave, CloudSave, CloudLoad, CloseLoadWarning,
          ShowDailyQuests, ShowBestiary, UpdateDefGamepad)

using engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

// Holds the index of the building that the next opening selects; 0 is the gold mine and also means
// that nothing was asked for.
constexpr const char* forcedBuilding = keys::showBuildForced;

// Removes everything that is left from the last run.
void endLastRun() {
  // The lobby outlives its scene unless it is destroyed, and an open session would go on behind
  // the fortress.
  if (const auto lobby = LobbyManager::Instance) engine::destroy(Ref(&lobby->object()));
  if (engine::net::connected()) engine::net::leave();
  DungeonSaving::dropSavedRun();
  DungeonSaving::RemoveSaves();
  DungeonSaving::RemoveStaticSaves();
  MinimapFowController::ClearSavedMinimap();
  Prefs::DeleteKey(keys::customMapDATA);  // can be large, and would be loaded at every start
}

// Stores the local time as year, month, day, hour and minute without leading zeros: five past nine
// ends in "9:5".
void rememberVisit() {
  const engine::Date now = engine::Date::local();
  std::string time;
  for (const int part : {now.year(), now.month(), now.day(), now.hour(), now.minute()})
    time += (time.empty() ? "" : ":") + std::to_string(part);
  Prefs::SetString("lastSavedTime", time);
}

void showPlayersBadges() {
  const auto badges = SplitScreenCanvas::Instance;
  if (!badges) return;
  badges->SetOffset({0, 0.06f});
  badges->UpdateControllers();
}

}  // namespace

// Defined here because the header merely declares classes such as Building and WarningPopup.
BaseManager::BaseManager() = default;
BaseManager::~BaseManager() = default;

// --- Which window is in front ---

bool BaseManager::BaseManager_StateObjects::CheckObject(const Ref<engine::SceneObject>& window) {
  // An empty reference counts as closed, so a scene may leave windows out.
  if (!window || !window->isActiveInHierarchy()) return false;
  const auto controller = window->get<QDUI_Controller>();
  return !controller || controller->show;  // a closing window no longer counts
}

// The order of the checks is the order of precedence: with both the exit warning and the settings
// open, the result is exit. A new window must be placed with that in mind.
BaseManager::ScreenStates BaseManager::BaseManager_StateObjects::GetCurrentState() const {
  using enum ScreenStates;
  const auto isShown = [](const auto& window) { return window && window->isActiveInHierarchy(); };
  if (CheckObject(go_ExitWarning)) return exit;
  if (CheckObject(go_UnlocksScreen)) return bldUpgradeUnlock;
  // These warnings count as long as they are active, without the test for closing that CheckObject
  // makes.
  if (std::ranges::any_of(go_BackendCloudWarning, isShown)) return cloudWarning;
  const std::pair<const Ref<engine::SceneObject>&, ScreenStates> windows[] = {
      {go_BackendScreen, backend},     {go_CommunityScreen, comun}, {go_BestiaryScreen, bestiary},
      {go_QuestsScreen, quests},       {go_StoreInvite, invGP},     {go_SettingsScreen, settings},
      {go_ChangelogScreen, changelog}, {go_HelpScreen, help}};
  for (const auto& [window, state] : windows)
    if (CheckObject(window)) return state;
  return _default;
}

// Switches the windows off at once instead of hiding them through their controllers. The backend
// screen and the cloud warnings are not in the list and stay as they are.
void BaseManager::BaseManager_StateObjects::CloseAll() const {
  for (const auto& window :
       {go_HelpScreen, go_ChangelogScreen, go_SettingsScreen, go_StoreInvite, go_QuestsScreen,
        go_BestiaryScreen, go_CommunityScreen, go_ExitWarning, go_UnlocksScreen})
    if (window) window->setActive(false);
}

// --- From its opening to the way on ---

void BaseManager::created() {
  // A second fortress destroys itself and leaves the first in charge; started() checks Instance
  // again for the same reason.
  if (Instance && Instance != this) return engine::destroy(Ref(&object()));
  Instance = this;
  // Has to come before CloseAll, which would otherwise miss the settings window.
  StateObjects.go_SettingsScreen = SettingsManager::Instance->SettingsGO;
  StateObjects.CloseAll();
  const std::function<void()> askToReset = [this] { ButResetWarning(true); };
  deleteProgress->onClick.add(this, askToReset);
  // Both lists share their positions. Each handler keeps its own copy of the index, as the loop
  // variable is gone when the button is pressed.
  for (std::size_t i = 0; i < buildingsDB.size(); ++i) {
    buildButtonsDB.push_back(buildingsDB[i]->get<engine::Button>());
    const auto choose = [this, index = int(i)] { ButtBuildingAnimation(index); };
    buildButtonsDB[i]->onClick.add(this, std::function<void()>(choose));
  }
  // Money is booked before the counters are drawn: first what was still flying to them, then the
  // bag of a raid that the player did not end.
  flying_money::creditUnfinished();
  soldBag = run_end::bringSharedBagHome();
  UpdateMoneyText();
  UpdateBuildStates();
  WaitingFloor::forget(WaitingFloor::Save::Left);
  coinsGamepadIcon->setActive(false);
  UpdateGold();
  // The next run starts at the first floor unless something sets another depth later.
  Prefs::SetInt(keys::curDeep, 1);
  Prefs::SetInt(keys::newDungeon, 0);
  if (const auto run = DungeonNetworkManager::Instance) engine::destroy(Ref(&run->object()));
}

void BaseManager::started() {
  if (Instance == this) start(open());
}

// Runs in one go up to nextFrame(), so the fortress is complete before its second frame. The order
// matters: the guild level is calculated before the local autosave, which compares it with that of
// the existing save.
engine::Routine BaseManager::open() {
  if (const auto music = MusicController::Instance)
    music->ChangeState(MusicController::MUSIC_STATE::MAIN_MENU);
  receiveGrants();
  start(CheckSavingInvite());
  tmp_message->text("");
  CalculateGuildLvl();
  Autosave_Local();
  Autosave_Cloud();
  loadSave->setActive(canLoadFile());
  if (QuestsListObject) greetWithQuests();
  // Turns autosaving on once, when the guild level is first found above 10. The mark keeps later
  // visits from overriding a player who has turned it off again.
  if (Prefs::GetInt("AutosaverCheck", 0) == 0 && Prefs::GetInt(keys::guildLvl, 0) > 10) {
    Prefs::SetInt("AutosaverCheck", 1);
    Prefs::SetInt(keys::Autosave, 1);
  }
  UpdateBuildStates();
  const int forced = Prefs::GetInt(forcedBuilding, 0);
  // Comes before initialized is set, so this selection makes no sound.
  ButtBuilding(forced);
  scrollTo(forced);
  UpdateDefGamepad();
  rememberVisit();
  initialized = true;
  // By now progress has been saved, and the rest of the run can go.
  endLastRun();
  showPlayersBadges();
  co_await engine::nextFrame();
  // The request lasts through the first frame and is then cleared, so that the next visit begins
  // at the gold mine.
  if (forced != 0) Prefs::SetInt(forcedBuilding, 0);
  if (NotificationManager::Instance) NotificationManager::Instance->RegisterPlayerVisit();
}

void BaseManager::enabled() {
  // The mine's gold depends on trusted time, which may arrive after the fortress has opened; this
  // updates it then. disabled() removes the same handler.
  if (TimeService::Instance)
    TimeService::Instance->OnInitialized.add(this, &BaseManager::UpdateGold);
}

void BaseManager::disabled() {
  if (TimeService::Instance)
    TimeService::Instance->OnInitialized.remove(this, &BaseManager::UpdateGold);
  CancelGoldCollectionAnimations();
}

void BaseManager::focusChanged(bool hasFocus) {
  // Time has passed while the player was elsewhere, and the mine has gone on filling.
  if (hasFocus) UpdateGold();
}

void BaseManager::quitting() { Prefs::ManualySave(); }

// --- Buttons of a gamepad ---

// Windows handle their own keys.
void BaseManager::frame() {
  // A dialogue or a tutorial mask blocks all input here, whichever window is open.
  if (VN_dialogues && VN_dialogues->IsActive()) return;
  if (TutorialMask && TutorialMask->IsActive) return;
  const InputDataTriggers& pressed = KeyBinding::Instance->InputData().WasPressed;
  const auto settings = SettingsManager::Instance;
  switch (StateObjects.GetCurrentState()) {
    case ScreenStates::settings:
      if (settings->ReadButtons(pressed)) ShowSettings(false);
      return;
    case ScreenStates::quests:
      if (pressed.Btn_Y.triggered()) claimFinishedQuests();
      return;
    case ScreenStates::changelog: {
      const InputData& input = KeyBinding::Instance->InputData();
      // Either stick scrolls, and both together scroll twice as fast. One at full tilt moves the
      // bar by 0.45 a second, or 0.009 in a frame of 0.02 seconds.
      const float way = input.movementDirection.y + input.rotateDirection.y;
      if (Changelog && way != 0)
        Changelog->value(Changelog->value() + 0.45f * engine::time::delta() * way);
      return;
    }
    case ScreenStates::_default:
      // A press that a window has already used must not also act on the fortress behind it.
      if (!WindowLayer::innermost() && !WindowLayer::isPressSpent()) readButtons();
      return;
    default:
      return;
  }
}

void BaseManager::readButtons() {
  const InputData& input = KeyBinding::Instance->InputData();
  // A copy, so that all checks below see the same presses even if a handler changes the input.
  // They are separate tests, and several can succeed in one frame.
  const InputDataTriggers pressed = input.WasPressed;
  // Also false for an empty reference, so missing buttons need no test of their own.
  const auto isUsable = [](const auto& button) { return button && button->isUsable(); };
  if (KeyBinding::menusUseGamepad()) UpdateDefGamepad();
  // Not menusUseGamepad(), which only changes when the gamepad's button is released.
  if (engine::selection::isShown())
    for (std::size_t i = 0; i < buildButtonsDB.size(); ++i)
      if (int(i) != selectedIndex && buildButtonsDB[i]->isSelected()) GamepadSelectBuilding(int(i));
  if (pressed.Btn_Start.triggered() && isUsable(btn_next)) ButNext();
  if (pressed.Btn_X.triggered() && isUsable(butUpgradeBuilding)) pressBuy();
  if (pressed.Btn_Y.triggered() && isUsable(btnGold)) GetCurGold();
  if (pressed.Btn_Select.triggered() && BaseChangelog::Instance)
    BaseChangelog::Instance->ShowChangelog();
  if (pressed.Btn_B.triggered() || engine::input::keyPressed("Escape")) ButtonShowExitWarning();
  if (pressed.Btn_L2.triggered() && isUsable(updBtn_prev)) UpgText_Change(false);
  if (pressed.Btn_R2.triggered() && isUsable(updBtn_next)) UpgText_Change(true);
  if (pressed.Btn_RS.triggered() && btn_dialogueActivate->isActiveInHierarchy())
    Btn_DialogueActivate();
  // Uses real time, so the text scrolls at the same speed even when game time is slowed or
  // stopped.
  if (const float way = input.rotateDirection.y; BuildDescr && way != 0)
    BuildDescr->value(BuildDescr->value() + 2 * way * engine::time::unscaledDelta());
}

// Restores a lost focus. It does nothing while a window is open or the last selected object is
// still active, so calling it every frame does not pull the focus away from the player's choice.
void BaseManager::UpdateDefGamepad() {
  const auto focus = engine::selection::last();
  if (WindowLayer::innermost() || (focus && focus->isActiveInHierarchy())) return;
  // Keeps the index inside the list: with ten buildings, -1 becomes 0 and 12 becomes 9. The list
  // must hold at least one building.
  const auto index = std::size_t(std::clamp(selectedIndex, 0, int(buildingsDB.size()) - 1));
  engine::selection::set(&buildingsDB.at(index)->object());
}
