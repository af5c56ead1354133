// NetworkConnectManager: gamepad buttons, except for what windows handle: focus, closing,
// questions.
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/net/chat.h"
#include "game/net/lobby/custom_dropdown.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"

using engine::Ref;

namespace {

void flip(const Ref<engine::Toggle>& toggle) { toggle->value(!toggle->value()); }

}  // namespace

void NetworkConnectManager::frame() {
  const auto window = WindowLayer::innermost();
  // The gamepad is read only while the innermost window belongs to this lobby, so a window opened
  // elsewhere keeps its buttons to itself.
  if (!IsShowed() || !window || !window->object().isBelow(object())) return;
  // Stands before the returns below, so that a tap already begun is still timed while the chat has
  // the focus or a press is spent.
  if (display::isShown(RoomContainer)) UpdateStartFloorGamepadTriggers();
  if (ChatSystem::IsFocused() || PassiveSkillsUI::isActive()) return;
  if (WindowLayer::isPressSpent()) return;
  const InputDataTriggers& pressed = window->pressed();
  if (display::isShown(askGo) || display::isShown(warningGo)) return;
  // While progress is shown, the windows behind it get no buttons. A or B cancels, but only if the
  // button for disconnecting is shown too.
  if (display::isShown(progressGo)) {
    if (display::isShown(progressDisconnect) &&
        (pressed.Btn_A.triggered() || pressed.Btn_B.triggered()))
      Btn_CloseNetwork();
  } else {
    readWindows(pressed);
  }
}

void NetworkConnectManager::readWindows(const InputDataTriggers& pressed) {
  // Windows with a password: Y shows it, X confirms.
  const struct {
    Ref<engine::SceneObject> window;
    Ref<engine::Toggle> showPassword;
    Ref<engine::Button> confirm;
    void (NetworkConnectManager::*action)();
  } windows[] = {
      {HostSetPasswordGo, hostShowPassword, hostPasswordConfirm,
       &NetworkConnectManager::InRoomBtn_ConfirmTokenChanges},
      {CreateRoomGo, newRoomShowPassword, createRoomButton,
       &NetworkConnectManager::Btn_ConfirmCreateNewRoom},
      {SetPasswordGo, joinShowPassword, joinButton,
       &NetworkConnectManager::PasswordWindow_TryJoinBtn},
      {NicknameGo, {}, nicknameConfirm, &NetworkConnectManager::Btn_ChangeNicknameConfirm}};
  // The first open window in the table takes the input, and the return at the end of the loop body
  // applies even if no button was pressed. The room and the list are therefore read only when all
  // four windows are closed. The nickname window has no password toggle, so Y does nothing there.
  for (const auto& [window, showPassword, confirm, action] : windows) {
    if (!display::isShown(window)) continue;
    if (pressed.Btn_Y.triggered() && showPassword) return flip(showPassword);
    if (pressed.Btn_X.triggered() && confirm->isUsable()) return (this->*action)();
    return;
  }
  return display::isShown(RoomContainer) ? readRoom(pressed) : readList(pressed);
}

void NetworkConnectManager::readList(const InputDataTriggers& pressed) {
  if (pressed.Btn_Y.triggered())
    Btn_UpdateRoomsList();
  else if (pressed.Btn_X.triggered())
    Btn_ShowCreateNewRoom();
  else if (pressed.Btn_R1.triggered())
    Btn_ChangeNicknameStart();
  else if (pressed.Btn_Select.triggered())
    ShowLoginScreen();
}

void NetworkConnectManager::readRoom(const InputDataTriggers& pressed) {
  const auto row = gamepad_selectedPlayer;
  // An open list of colours takes all buttons; otherwise B would leave the room instead of closing
  // the list.
  if (row && row->choseColorDD && row->choseColorDD->isOpen()) return readColours(pressed);
  // PlayerContainer::Initialize clears "initialized" for an empty place but leaves the old
  // lobbyPlayer in the row, so both have to be tested.
  const auto player = row && row->initialized ? row->lobbyPlayer : nullptr;
  // On the player's own row A opens the colours. On another row it asks to kick, which KickPlayer
  // ignores unless this game is the host.
  if (pressed.Btn_A.triggered() && player)
    player->isOwner() ? row->choseColorDD->ActivateDropdown() : row->KickPlayer();
  else if (pressed.Btn_B.triggered() || engine::input::keyPressed("Escape"))
    Btn_RoomLeft();
  else if (pressed.Btn_Y.triggered() && net::isHost())
    InRoomBtn_ChangePasswordState();
  else if (pressed.Btn_X.triggered() && startButton->isUsable())
    Btn_StartGame();
  else {
    // Down gives 1, Up -1, and both together 0. The sum is not limited here: Up on row 0 passes -1
    // to SelectPlayer.
    const int way = int(pressed.Btn_Down.triggered()) - int(pressed.Btn_Up.triggered());
    const auto place = std::ranges::find(AllPlayers, row);
    if (way != 0 && net::isHost()) SelectPlayer(int(place - AllPlayers.begin()) + way);
  }
}

void NetworkConnectManager::readColours(const InputDataTriggers& pressed) {
  const auto colours = gamepad_selectedPlayer->choseColorDD;
  // A reference, so the assignments below change the lobby's own record of the chosen colour.
  auto& chosen = gamepad_currentColorSelected;
  if (pressed.Btn_B.triggered() || engine::input::keyPressed("Escape")) {
    colours->ActivateDropdown();
    chosen = nullptr;
  } else if (!chosen) {
    return;
  } else if (pressed.Btn_A.triggered()) {
    // The item's sibling index serves as the colour index, so the items must stay in the order of
    // the colours. With true, a taken colour is replaced by the next free one.
    gamepad_selectedPlayer->SelectColor(chosen->object().siblingIndex(), true);
  } else if (pressed.Btn_Up.triggered()) {
    chosen = chosen->SelectNeighbour_Up();
  } else if (pressed.Btn_Right.triggered()) {
    chosen = chosen->SelectNeighbour_Right();
  } else if (pressed.Btn_Down.triggered()) {
    chosen = chosen->SelectNeighbour_Down();
  } else if (pressed.Btn_Left.triggered()) {
    chosen = chosen->SelectNeighbour_Left();
  }
}

// --- The start floor: a tap of L2 or R2 ---

void NetworkConnectManager::UpdateStartFloorGamepadTriggers() {
  // A press counts only if it ends in under 0.25 seconds. Pressed at 10.0 and released at 10.1, it
  // moves the start floor by one; still held at 10.25, it is dropped without effect. Holding a
  // trigger therefore does not change the floor.
  constexpr double longestTap = 0.25;
  // Dropping pending taps here keeps an old press from taking effect when the player returns to
  // the gamepad.
  if (!KeyBinding::menusUseGamepad()) return CancelPendingStartFloorTriggers();
  const auto& in = KeyBinding::Instance->InputData();
  const auto& pressed = WindowLayer::innermost()->pressed();
  const struct {
    bool begins, isHeld;
    int way;
  } triggers[] = {{pressed.Btn_L2.triggered(), in.L2_pressed, -1},
                  {pressed.Btn_R2.triggered(), in.R2_pressed, 1}};
  for (int i = 0; i < 2; ++i) {
    const auto& [begins, isHeld, way] = triggers[i];
    double& began = tapBegan_[i];
    // Unscaled time, so that a changed game speed does not alter the length of a tap.
    if (begins) began = engine::time::unscaledNow();
    // A negative time means that no press is being timed.
    if (began < 0) continue;
    const bool isTap = engine::time::unscaledNow() - began < longestTap;
    if (isTap && isHeld) continue;
    // Cleared for taps and long presses alike, so that one press moves the floor at most once.
    began = -1;
    if (isTap) Btn_SelectStartFloor(startFloorIndex + way);
  }
}

void NetworkConnectManager::CancelPendingStartFloorTriggers() { tapBegan_[0] = tapBegan_[1] = -1; }
