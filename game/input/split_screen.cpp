// KeyBinding: the two local players and their devices.
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/input/key_binding.h"
#include "game/maps/play.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/settings/settings_manager.h"

namespace {

engine::Ref<KeyBinding> borrower;  // set while the first player controls a menu of the second

// If the second player's gamepad is disconnected, the first player gets control of an open menu.
// During a run, the second gets it back with the gamepad.
void lendMenu(KeyBinding& keys) {
  const auto &first = *KeyBinding::GetPlayer(0), &second = *KeyBinding::GetPlayer(1);
  if (second.pads.empty()) {
    const bool isHisAlone = !first.playing;
    if (!second.playing || !(isHisAlone || keys.lastActivePlayer() == 1)) return;
    keys.ActivatePlayer(0, true);
    if (isHisAlone) borrower = &keys;
  } else {
    const bool isLent = std::exchange(borrower, {}) == &keys;
    if (!isLent || !GameManager::Instance || GameManager::isInGame() || DeathScreenNew::isOpen())
      return;
    keys.ActivatePlayerOnly(1);
  }
  keys.ForcedUpdateAllIcons();
}

}  // namespace

void KeyBinding::GiveJoystick(int from, int to) {
  std::vector<int>& pads = GetPlayer(from)->pads;
  if (pads.empty()) return;
  engine::input::mutePad(pads.front());
  GetPlayer(to)->pads.push_back(pads.front());
  pads.erase(pads.begin());
  if (pads.empty()) hadGamepad_.at(std::size_t(from)) = false;  // not reported as lost
}

int KeyBinding::localPlayerCount() {
  return Instance && !CustomMapManager::Current() ? Instance->activePlayers() : 1;
}

void KeyBinding::AddPlayer() { _activePlayers = std::clamp(_activePlayers + 1, 1, 2); }

void KeyBinding::RemovePlayer() { _activePlayers = std::clamp(_activePlayers - 1, 1, 2); }

void KeyBinding::ActivatePlayer(int index, bool active) {
  if (_splitScreenMod == SplitScreenMod::SinglePlayer) {
    index = 0;
    active = true;
  }
  GetPlayer(index)->playing = active;
  if (active) _lastActivePlayer = index;
}

void KeyBinding::ActivatePlayerOnly(int index) {
  borrower = {};
  if (_splitScreenMod == SplitScreenMod::SinglePlayer) return ActivatePlayer(0, true);
  for (int i = 0; i < playersCount(); ++i) GetPlayer(i)->playing = i == index;
  _lastActivePlayer = index;
}

void KeyBinding::ActivatePlayersAll(bool value) {
  borrower = {};
  const bool single = _splitScreenMod == SplitScreenMod::SinglePlayer;
  for (int i = 0; i < (single ? 1 : playersCount()); ++i) GetPlayer(i)->playing = single || value;
  _lastActivePlayer = 0;
}

void KeyBinding::TrySetGamepadAsSecondPlayer() {
  if (_splitScreenMod == SplitScreenMod::SinglePlayer) {
    if (!canConnectPlayer()) return;
    if (GetPlayer(1)->pads.empty()) GiveJoystick(0, 1);  // unless the old one is back
    _splitScreenMod = SplitScreenMod::KeyboardAndGamepad;
    return;
  }
  if (_splitScreenMod == SplitScreenMod::KeyboardAndGamepad) {
    if (GetPlayer(1)->pads.empty()) return;
    GiveJoystick(1, 0);
  }
  _splitScreenMod = SplitScreenMod::SinglePlayer;
  GetPlayer(1)->playing = false;
  ActivatePlayer(0, true);
}

void KeyBinding::AutoAddSecondPlayer() {
  const std::size_t own = GetPlayer(0)->pads.size();
  const bool hasSecond = !GetPlayer(1)->pads.empty();
  engine::log::info("AutoAddSecondPlayer players[0].controllers.joystickCount: " +
                    std::to_string(own));
  if (own >= 2 && !hasSecond) {
    GiveJoystick(0, 1);  // otherwise, the second hero is soon sent home
    _splitScreenMod = SplitScreenMod::TwoGamepads;
    AddPlayer();
  } else if (own == 1 || (own == 0 && hasSecond)) {
    const bool bothHave = own == 1 && hasSecond;
    _splitScreenMod = bothHave ? SplitScreenMod::TwoGamepads : SplitScreenMod::SinglePlayer;
    if (!bothHave) TrySetGamepadAsSecondPlayer();
    AddPlayer();
    ActivatePlayer(1, true);
  }
  engine::log::info("KeyBinding.Instance.activePlayersCount: " + std::to_string(_activePlayers));
}

// Ends the split screen if the second player has no gamepad. Does not depend on `playing`, which is
// only set during the player's turn in some menus.
void KeyBinding::CheckSecondPlayer() {
  if (!isSplitScreen() || !GetPlayer(1)->pads.empty()) return;
  _splitScreenMod = SplitScreenMod::SinglePlayer;
  GetPlayer(1)->playing = false;
  ActivatePlayer(0, true);
  RemovePlayer();
}

// Pauses the game when a player's gamepad is disconnected. If the game is already paused by a
// window, this happens when the window closes.
void KeyBinding::PauseForLostGamepad() {
  lendMenu(*this);
  const bool firstHasKeyboard = SettingsManager::input_type() != InputTypes::GAMEPAD;
  for (int i = 0; i < localPlayerCount(); ++i) {
    bool& had = hadGamepad_.at(std::size_t(i));
    const bool has = !GetPlayer(i)->pads.empty();
    const auto run = GameManager::Instance;
    if (has || (i == 0 && firstHasKeyboard)) {
      if (has && !had && run) display::tellOfFoundGamepad(*run, i);
      had = has;
    } else if (had && run) {
      had = !display::tellOfLostGamepad(*run, i);
    }
  }
}
