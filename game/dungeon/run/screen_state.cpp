#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/physics/body.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/notes.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/net/character_net_controller.h"
#include "game/net/chat.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/pages/notes_reader.h"
#include "game/ui/popups/help.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/settings/settings_manager.h"
#include "game/ui/sheet/sheet.h"

using engine::Ref;
using States = GameManager::ScreenStates;

// --- Changing the state ---

namespace {

using display::isShown;
using display::show;

// What other players see this one doing.
enum class Doing { Playing = 0, Inventory = 1, Menu = 5, Chat = 7 };

void sendGameState(GameManager& run, Doing doing) {
  if (!run.IsConnected()) return;
  const auto hero = soleHero();
  if (const auto entity = hero ? hero->get<CharacterNetController>() : nullptr)
    entity->ChangeGameState(static_cast<int>(doing));
}

// Whether the game goes on during menus. With two players on one screen, it must pause, because the
// other one has no control meanwhile.
bool menusLeaveTimeRunning(const GameManager& run) {
  return run.IsConnected() || (KeyBinding::localPlayerCount() == 1 &&
                               TowerMod::isActive(TowerMod::ModTypes::DisableInvPause));
}

void showTouchSkills(GameManager& run, bool on) {
  const auto input = run.inputType();
  if (input != InputTypes::STICK && input != InputTypes::ARROWS) return;
  const auto layout = run.get<TouchLayout>();
  if (layout && !layout->skillsButtons.empty() && layout->skillsButtons[0])
    show(layout->skillsButtons[0]->object().parent(), on);
}

void showBarUnlessForging(GameManager& run, bool on) {
  if (CraftingForgeUI::Instance && !CraftingForgeUI::Instance->IsActive()) show(run.rightBar, on);
}

void closeHelpAndMap(GameManager& run) {
  if (run.TextBox && run.TextBox->childCount() > 0 && isShown(run.TextBox->child(0)))
    display::close(run.TextBox);
  if (run.helpTalbe_Image && isShown(&run.helpTalbe_Image->object()))
    display::close(run.helpTalbe_Image->object().parent());
  if (run.rightBar && isShown(run.rightBar->MapFullscreen)) run.rightBar->ShowMapScreen(false);
}

// Shows the bar again, but keeps the gold visible as usual.
void bringBarBack(GameManager& run) {
  if (!run.rightBar || !run.rightBar->isHiddenByPurse) return;
  run.ShowGoldAndGems(false);
  run.showGems = true;
}

void closeDialogs(GameManager& run) {
  if (run.WarningConsumable && run.WarningConsumable->IsActive()) run.WarningConsumable->BtnClose();
  if (CraftingForgeUI::Instance && CraftingForgeUI::Instance->IsActive())
    CraftingForgeUI::Instance->Hide();
  if (const auto popup = PopupEventsManager::Instance(); popup && popup->IsActive())
    popup->ClosePopup();
  if (const auto notes = NotesManager::Instance;
      notes && notes->notesUI && notes->notesUI->IsActive())
    notes->notesUI->Hide();
  if (Help::Instance) Help::Instance->HelpClose();
  for (const Ref<TempUiLayer>& layer : std::exchange(run.tempUiLayers, {}))
    if (layer) layer->Btn_Close();
  display::close(run.CrystalShop());
}

void enterGame(GameManager& run) {
  engine::time::scale(1);
  display::close(run.PauseGO);
  show(run.InventoryGO, false);
  closeHelpAndMap(run);
  bringBarBack(run);
  const bool chest = run.Inventory && isShown(run.ChestScreen) &&
                     run.Inventory->CurrentState == InventoryManager::InventoryStates::chest;
  engine::selection::set(
      chest && ChestContainer::Instance ? ChestContainer::Instance->defaultSelected : nullptr);
  run.ShowHiringScreen(false);
  if (CameraController::Instance) CameraController::Instance->inventoryOffset = false;
  if (menusLeaveTimeRunning(run)) {
    showTouchSkills(run, true);
    showBarUnlessForging(run, true);
  }
  if (KeyBinding::Instance) KeyBinding::Instance->ActivatePlayersAll(true);
  closeDialogs(run);  // last, because it decides about selection and control
  sendGameState(run, run.IsConnected() && ChatSystem::IsFocused() ? Doing::Chat : Doing::Playing);
}

std::string scoreLine(const PlayerController& hero) {
  if (FileBasedPrefs::GetInt(keys::Endless, 0) == 0) return "\n";
  std::string line =
      engine::texts::translate("UI/Words/Score") + ": " + display::amountText(hero.GetScore());
  const char* kept = hero.playerID() == 1 ? keys::towerScoreOnStart_2 : keys::towerScoreOnStart;
  if (const int before = FileBasedPrefs::GetInt(kept, 0); before > 0)
    line += " (+" + display::amountText(before) + ")";
  return line + "\n";
}

std::string clearedLine() {
  const auto hero = heroWhoPressed();
  const auto controller = hero ? hero->get<PlayerController>() : nullptr;
  if (!controller) return {};
  std::string line = scoreLine(*controller) +
                     engine::texts::translate("UI/ResultLines/FloorCleared") + ": " +
                     std::to_string(controller->clearedFloors);
  if (const int more = KeptRaid::of(int(hero->charClass)).skippedFloors(); more > 0)
    line += " <size=28>(+" + std::to_string(more) + ")</size>";
  return line;
}

}  // namespace

void display::describePause(GameManager& run) {
  write(run.locationCleared, clearedLine());
  const int player = KeyBinding::Instance ? KeyBinding::Instance->lastActivePlayer() : 0;
  const std::string custom = run.customTitleIDLocalized.text();
  write(run.locationName,
        display::ownerPrefix(player) + (custom.empty() ? floorTitle(run, false) : custom));
}

namespace {

void enterPause(GameManager& run) {
  if (!run.IsConnected()) engine::time::scale(0);
  display::open(run.PauseGO);
  show(run.PauseMenuContainer, true);
  show(run.SettingsGO, false);
  show(run.InventoryGO, false);
  run.UpdateTranslation();
  if (menusLeaveTimeRunning(run)) {
    showTouchSkills(run, true);
    show(run.rightBar, true);
  }
  if (KeyBinding::Instance && KeyBinding::Instance->isGamepad())
    engine::selection::set(run.DefPause);
  sendGameState(run, Doing::Menu);
}

void enterInventory(GameManager& run) {
  const bool timeRuns = menusLeaveTimeRunning(run);
  if (!timeRuns) engine::time::scale(0);
  if (run.Inventory && !run.Inventory->character) {
    const int player = KeyBinding::Instance ? KeyBinding::Instance->lastActivePlayer() : 0;
    run.Inventory->SetCharacter(run.Player_Mine(player));
  }
  show(run.InventoryGO, true);
  show(run.PauseGO, false);
  if (run.InvTabs) {
    run.InvTabs->openedOn = InventoryTabs::Tabs::INVENTORY;
    run.InvTabs->ChangeTab(0);
  }
  if (timeRuns) {
    showTouchSkills(run, false);
    showBarUnlessForging(run, false);
  }
  sendGameState(run, Doing::Inventory);
}

// The other player has no control until the game continues.
void giveControlsToOpener() {
  if (KeyBinding::isSplitScreen())
    KeyBinding::Instance->ActivatePlayerOnly(KeyBinding::Instance->lastActivePlayer());
}

void enter(GameManager& run, States state) {
  if (state != States::GAME && state != States::DEATHSCREEN) giveControlsToOpener();
  switch (state) {
    case States::GAME:
      return enterGame(run);
    case States::PAUSE:
      return enterPause(run);
    case States::INVENTORY:
      return enterInventory(run);
    default:
      if (!run.IsConnected()) engine::time::scale(0);
      sendGameState(run, state == States::DEATHSCREEN ? Doing::Playing : Doing::Menu);
  }
}

}  // namespace

void GameManager::ChangeState(ScreenStates state) {
  if (state == screenState) return;
  stateChangeDelay = engine::time::nowSeconds() + 0.1f;
  screenState = state;
  const auto cursor = CustomCursorManager::Instance;
  if (state != ScreenStates::_DEF) {
    enter(*this, state);
    using Cursor = CustomCursorManager::CursorTypes;
    if (cursor) cursor->UpdateType(state == ScreenStates::GAME ? Cursor::Aim : Cursor::MainArrow);
  }
  const bool gamepad = KeyBinding::Instance && KeyBinding::Instance->isGamepad();
  if (cursor && engine::time::scale() == 0 && !gamepad) cursor->SetVisible(true);
}

bool GameManager::lockGamepadInput() {
  return _lockGamepadInput && KeyBinding::Instance && KeyBinding::Instance->isGamepad();
}

// --- Buttons of menus, every frame ---

namespace {

bool isUsable(const Ref<engine::Button>& button) { return button && button->isUsable(); }

void readDeathScreen(GameManager& run, const InputDataTriggers& pressed) {
  if (!DeathScreenNew::Instance || !DeathScreenNew::Instance->IsFinished()) return;
  if (pressed.Btn_B.triggered() && isUsable(run.ButLeave))
    run.ButtonLeave();
  else if (pressed.Btn_Y.triggered() && isUsable(run.ButRes))
    run.ButtonRestartDungeon();
}

void readSettings(GameManager& run, const InputDataTriggers& pressed) {
  const auto settings = SettingsManager::Instance;
  if (settings ? settings->ReadButtons(pressed) : pressed.Btn_B.triggered())
    run.ShowSettings(false);
}

void readPause(GameManager& run, const InputDataTriggers& pressed) {
  if (run.WarningPopup && run.WarningPopup->IsActive()) return;
  if (isShown(run.SettingsGO)) return readSettings(run, pressed);
  if (!pressed.Btn_B.triggered()) return;
  if (isShown(run.HiringScreen))
    run.ShowHiringScreen(false);
  else
    run.ShowPauseMenu(false);
}

void readOtherScreens(GameManager& run, const InputDataTriggers& pressed) {
  if (isShown(run.CrystalShop()) || !pressed.Btn_B.triggered()) return;
  if (isShown(run.HiringScreen))
    run.ShowHiringScreen(false);
  else
    run.HelpClose();
}

}  // namespace

void display::readMenuButtons(GameManager& run) {
  static const InputDataTriggers nothing;
  // A menu only reacts to the player who opened it.
  const InputDataTriggers& pressed =
      KeyBinding::Instance ? KeyBinding::Instance->InputData().WasPressed : nothing;
  const bool ready = !run.lockGamepadInput() && engine::time::unscaledNow() >= run.pauseMenuDelay;
  // On touch screens, Escape is the only key, and closes every window. If two players use gamepads,
  // the keyboard belongs to neither, but opens and closes the first one's pause menu.
  const bool isBack = engine::input::keyPressed("Escape") && !WindowLayer::isPressSpent() &&
                      !WindowLayer::isDialogOpen() &&
                      (run.screenState == States::GAME ||
                       (run.screenState == States::PAUSE && KeyBinding::GetPlayer(0)->playing) ||
                       run.inputType() < InputTypes::GAMEPAD);
  if (run.screenState == States::DEATHSCREEN)
    readDeathScreen(run, pressed);
  else if (isBack)
    run.ShowPauseMenu(0);
  else if (run.screenState == States::PAUSE && ready)
    readPause(run, pressed);
  else if (run.screenState == States::OTHER && ready)
    readOtherScreens(run, pressed);
}

// --- Two players, one window ---

// The result screen belongs to both players, and the perk screen to the hero whose cards it shows.
void display::reserveWindows(GameManager& run) {
  if (PassiveSkillsUI::isActive()) return;
  const bool isFirst = KeyBinding::GetPlayer(0)->playing,
             isSecond = KeyBinding::GetPlayer(1)->playing;
  const bool isOwned =
      KeyBinding::isSplitScreen() && isFirst != isSecond && !DeathScreenNew::isOpen();
  engine::selection::reserve(isOwned ? &run.object() : nullptr, isSecond);
}

// Closes the bag of a player whose gamepad is lost, so that the other one cannot use the items.
static void closeBagOf(int player, GameManager& run) {
  if (KeyBinding::localPlayerCount() == 1 || run.screenState != States::INVENTORY ||
      run.Inventory->playerID() != player)
    return;
  if (run.WarningPopup && run.WarningPopup->IsActive()) run.WarningPopup->Btn_Cancel();
  if (run.CSM && run.CSM->canReset()) run.CSM->ResetUpgrades();  // otherwise, a question would open
  run.ShowInventory(false, player, true);
}

bool display::tellOfLostGamepad(GameManager& run, int player) {
  closeBagOf(player, run);
  if (!Fading::GameStarted() || WindowLayer::isDialogOpen()) return false;  // try again later
  const std::string what = display::ownerPrefix(player) + lostGamepad();
  if (run.screenState == States::GAME && run.IsConnected()) {
    // In a shared game, a menu would not stop the time, but only hide the fight.
    show::notice(what, {1, 0.4f, 0.3f, 1}, nullptr, 4);
    return true;
  }
  if (run.screenState == States::PAUSE && !KeyBinding::GetPlayer(player)->playing)
    return false;  // the other player's pause; wait for its end
  if (run.screenState == States::GAME) run.ShowPauseMenu(0);
  if (run.screenState != States::PAUSE) return false;
  // Any player with a device may continue, also with another gamepad.
  KeyBinding::Instance->ActivatePlayersAll(true);
  write(run.locationName, what);
  return true;
}

// Updates the pause menu that opened when the gamepad was lost, if it is still open.
void display::tellOfFoundGamepad(GameManager& run, int player) {
  if (run.screenState != States::PAUSE || !run.locationName ||
      run.locationName->text() != display::ownerPrefix(player) + lostGamepad())
    return;
  KeyBinding::Instance->lastActivePlayer(player);  // so that the menu lists this player's keys
  describePause(run);
}
