// KeyBinding: reads the devices into InputData and calls the heroes' actions.
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/input/touch_stick.h"
#include "engine/net/session.h"
#include "engine/platform/device.h"
#include "engine/scene/scene.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/input/touch.h"
#include "game/maps/play.h"
#include "game/net/chat.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::Vec2;
using engine::input::Player;
using Triggers = InputDataTriggers;
using Record = InputData;

namespace {

// The buttons for an attack: normally, and while the right stick aims.
struct AttackKeys {
  const char *action, *onRotate;
  // Also identifies the attack: Fight compares this pointer to find the main attack, the block and
  // the other entries.
  bool Record::*held;
  IDTrigger Triggers::*trigger;
  // Passes the end of the attack on to the dispatcher. Fight::release clears `held` before calling
  // it.
  void (*release)(PlayerInputManager&, const Ref<Character>&);
};
constexpr AttackKeys attacks[] = {
    {"AttackMain", "AttackOnRotateMain", &Record::attackMainPressed, &Triggers::Btn_AttackMain,
     [](PlayerInputManager& to, const Ref<Character>& hero) { to.Attack(hero, false, false); }},
    {"AttackPower", "AttackOnRotatePower", &Record::attackStrPressed, &Triggers::Btn_AttackPower,
     [](PlayerInputManager& to, const Ref<Character>& hero) { to.AttackStr(hero, false); }},
    {"AttackSpecial", "AttackOnRotateSpecial", &Record::attackSpecialPressed,
     &Triggers::Btn_AttackSpecial,
     [](PlayerInputManager& to, const Ref<Character>& hero) { to.Block(hero, false, false); }},
};

// All other buttons: `held` is set as long as they are held, `trigger` in the frame of the press.
struct PlainKey {
  // A null member below means that nobody is told of that state, so readPlainKeys skips it.
  const char* action;
  bool Record::*held = nullptr;
  IDTrigger Triggers::*trigger = nullptr;
};
// ActionInteract has no `held` here, because ReadCombat and letGoOfUseKey keep interactPressed
// themselves and must tell the offers about each change.
constexpr PlainKey plainKeys[] = {
    {"ActionInteract", nullptr, &Triggers::Btn_GoOn},
    {"Accept", &Record::A_pressed, &Triggers::Btn_A},
    {"Cancel", &Record::B_pressed, &Triggers::Btn_B},
    {"Btn_X", &Record::X_pressed, &Triggers::Btn_X},
    {"Btn_Y", &Record::Y_pressed, &Triggers::Btn_Y},
    {"LS", nullptr, &Triggers::Btn_LS},
    {"RS", &Record::RS_pressed, &Triggers::Btn_RS},
    {"Key_LShift", &Record::LShift_pressed},
    {"ArrowUp", nullptr, &Triggers::Btn_Up},
    {"ArrowDown", nullptr, &Triggers::Btn_Down},
    {"ArrowLeft", &Record::dir_left_pressed, &Triggers::Btn_Left},
    {"ArrowRight", &Record::dir_right_pressed, &Triggers::Btn_Right},
    {"ActionRun", &Record::runButtonPressed},
    {"Start", nullptr, &Triggers::Btn_Start},
    {"Select", nullptr, &Triggers::Btn_Select},
    {"R1", nullptr, &Triggers::Btn_R1},
    {"R2", &Record::R2_pressed, &Triggers::Btn_R2},
    {"L1", nullptr, &Triggers::Btn_L1},
    {"L2", &Record::L2_pressed, &Triggers::Btn_L2},
    {"GamepadPrevSlot", nullptr, &Triggers::Btn_GamepadSlotPrev},
    {"GamepadNextSlot", nullptr, &Triggers::Btn_GamepadSlotNext},
    {"GamepadUseSlot", nullptr, &Triggers::Btn_GamepadUseSlot},
};

// The index is the slot's number minus 1: "SlotsQuick1" sets Btn_Key1. GetInput loops over this
// table's size.
constexpr IDTrigger Triggers::*slotKeys[] = {&Triggers::Btn_Key1, &Triggers::Btn_Key2,
                                             &Triggers::Btn_Key3, &Triggers::Btn_Key4,
                                             &Triggers::Btn_Key5};

void readPlainKeys(const Player& player, Record& in) {
  for (const auto& [action, held, trigger] : plainKeys) {
    if (player.pressed(action)) {
      // Set by a press, not by the key being down. So after a Reset, a key that is still down
      // counts as released until it is pressed again.
      if (held) in.*held = true;
      if (trigger) (in.WasPressed.*trigger).Active();
    }
    if (held && !player.held(action)) in.*held = false;  // also if released while not playing
  }
  if (player.usesKeyboard && engine::input::keyPressed("Return")) in.WasPressed.Btn_GoOn.Active();
  // Can't start while the stick aims, but if it has started before, it stays on until the key is
  // released.
  if (player.pressed("GamepadUseRightTop") && !in.RStickActive) in.RT_pressed = true;
  if (!player.held("GamepadUseRightTop")) in.RT_pressed = false;
}

// In the fortress, both players use the same menus, so the one who presses a key becomes active.
void activatePressingPlayer(KeyBinding& keys) {
  if (!KeyBinding::isSplitScreen() || !BaseManager::Instance) return;
  for (int i = 0; i < keys.playersCount(); ++i) {
    const Player& player = *KeyBinding::GetPlayer(i);
    const auto isPressed = [&](const auto& binding) { return player.pressed(binding.action); };
    // Any bound action counts as a press. The active player is skipped, so if both press in the
    // same frame, the other one takes over.
    if (i == keys.lastActivePlayer() || !std::ranges::any_of(player.bindings(), isPressed))
      continue;
    keys.ActivatePlayer(i, true);
    // The pictures depend on the active player's device. Returning here allows one change per
    // frame.
    return keys.ForcedUpdateAllIcons();
  }
}

// Called even while another player's menu is open, so that a release there has no effect later.
void letGoOfUseKey(int index, Record& in) {
  // interactPressed survives InputData::Reset for this check: if it were cleared there, the offers
  // would never hear of the release and would go on as if the key were held.
  if (!in.interactPressed || KeyBinding::GetPlayer(index)->held("ActionInteract")) return;
  in.interactPressed = false;
  if (PlayerInputManager::Instance)
    PlayerInputManager::Instance->offers.at(std::size_t(index)).pressKey(false);
}

// Handles a player's attacks in one frame. Presses are only recorded here, except for blocking:
// PlayerInputManager::DispatchSkills passes them on.
struct Fight {
  // The references point into the manager and the player's record, so changes take effect there at
  // once. A Fight is built anew in each frame and must not be kept.
  PlayerInputManager& dispatcher;
  Ref<Character> hero;
  const Player& player;
  Record& in;
  bool& inversesLockOn;

  void press(const AttackKeys& keys) const {
    (in.WasPressed.*keys.trigger).Active();
    in.*keys.held = true;
  }
  void release(const AttackKeys& keys) const {
    in.*keys.held = false;
    keys.release(dispatcher, hero);
  }
  bool areOthersReleased(const AttackKeys& keys) const {
    // Skips the attack itself, so the answer doesn't depend on whether its own flag has been
    // cleared yet.
    return std::none_of(std::begin(attacks), std::end(attacks), [&](const AttackKeys& other) {
      return other.held != keys.held && in.*other.held;
    });
  }

  // Whether the release was missed because no attacks were read, for example between two floors.
  bool wasReleasedUnseen(const AttackKeys& keys) const {
    // Both bindings are checked. With the normal one alone, an attack begun while aiming would end
    // in the next frame, as its normal key isn't down.
    return in.*keys.held && !player.held(keys.action) && !player.held(keys.onRotate);
  }

  void attack(const AttackKeys& keys) const {
    const bool isMain = keys.held == &Record::attackMainPressed;  // repeats while held
    const bool isBlock = keys.held == &Record::attackSpecialPressed;
    // RT_pressed blocks new presses, but the second branch still handles releases, so an attack
    // that is already going on can end. The main attack is pressed again in each frame in which
    // its key is down, which also sets its trigger each time.
    if (!in.RT_pressed && (player.pressed(keys.action) || (isMain && player.held(keys.action)))) {
      press(keys);
      if (isBlock) dispatcher.Block(hero, true, false);
    } else if (player.released(keys.action) || wasReleasedUnseen(keys)) {
      release(keys);
    }
  }

  void attackWhileAiming(const AttackKeys& keys) const {
    // Once the stick is back, aim() has ended these attacks, so there is no release left to handle
    // here.
    if (!in.RStickActive) return;
    if (player.pressed(keys.onRotate)) {
      press(keys);
      // Tells aim() to end the attacks when the stick is let go, even if the key is still down.
      in.needResetAfterRotation = true;
    }
    if (!player.released(keys.onRotate)) return;
    release(keys);
    // The flag must stay as long as another attack goes on. If main and power are both held and
    // main is released, aim() still has to end power; once power is released too, the flag goes.
    if (areOthersReleased(keys)) in.needResetAfterRotation = false;
  }

  void invertLockOn() const {
    // Needs a fresh press without aiming. As aim() clears the flag, a key that stays down doesn't
    // bring it back after the stick is released.
    if (player.pressed("ActionChangeLockOnPress") && !in.RStickActive) inversesLockOn = true;
    if (!player.held("ActionChangeLockOnPress")) inversesLockOn = false;
  }

  void aim() const {
    // Any tilt counts as aiming, as there is no threshold here.
    if (in.rotateDirection.x != 0 || in.rotateDirection.y != 0) {
      in.RStickActive = true;
      inversesLockOn = false;
      dispatcher.Gamepad_ChangeAttackTips(true);
      return;
    }
    // The exchange lets the rest run just once, in the frame in which the stick returns to the
    // centre.
    if (!std::exchange(in.RStickActive, false)) return;
    // Ends all attacks that are still held, including one begun with its normal key, if at least
    // one was begun while aiming.
    if (std::exchange(in.needResetAfterRotation, false))
      for (const AttackKeys& keys : attacks)
        if (in.*keys.held) release(keys);
    dispatcher.Gamepad_ChangeAttackTips(false);
  }
};

}  // namespace

// Reads the directions before the heroes' own step, so that they start to walk in the same frame.
void KeyBinding::physicsStep() {
  // GetInput reads the same values again. That does no harm, as ReadDirections replaces the old
  // values and doesn't add to them.
  for (int i = 0; i < playersCount(); ++i)
    if (GetPlayer(i)->playing) ReadDirections(i);
}

void KeyBinding::frame() { GetInput(); }

void KeyBinding::GetInput() {
  // Must come first: triggers set further down then last until the next call, which is one frame.
  for (::InputData& in : _inputData) in.WasPressed.Reset();
  // Also ends what SwitchToGamepad or ForcedEnableGamepad set for the moment without storing it.
  _isGamepad = FileBasedPrefs::GetInt(keys::input, 0) == int(InputTypes::GAMEPAD);
  activatePressingPlayer(*this);
  WindowLayer::readBack();
  // A second player's gamepad returns to the first player, even if the second has already left.
  if (!isSplitScreen() && GetPlayer(0)->pads.empty()) GiveJoystick(1, 0);
  PauseForLostGamepad();
  SwitchToTouch();
  for (int i = 0; i < playersCount(); ++i) {
    // Comes before the check for playing, so that the device can also change for a player who
    // takes no part.
    CheckLastInput(i);
    const Player& player = *GetPlayer(i);
    const bool hasHero = i == 0 || !CustomMapManager::Current();
    // Must stay above both `continue` lines, or a release would be missed while they skip the
    // player.
    letGoOfUseKey(i, InputData(i));
    if (!player.playing || !hasHero) continue;
    // Read even if the press is spent, as the Reset below keeps directions and wheel, which would
    // otherwise be out of date.
    ReadDirections(i);
    if (WindowLayer::isPressSpent()) {
      // Clears the held flags, so attacks don't go on afterwards. Since RStickActive is cleared
      // too, aim() starts afresh.
      InputData(i).Reset();
      continue;
    }
    for (int slot = 0; slot < int(std::size(slotKeys)); ++slot) {
      if (!player.pressed("SlotsQuick" + std::to_string(slot + 1))) continue;
      if (PlayerInputManager::Instance) PlayerInputManager::Instance->UseSlotButton(i, slot);
      (InputData(i).WasPressed.*slotKeys[slot]).Active();
    }
    // ReadCombat uses both managers without a check, so this condition is its precondition.
    if (PlayerInputManager::Instance && GameManager::Instance) ReadCombat(i);
    if (GameManager::Instance && !WindowLayer::isDialogOpen() && !ChatSystem::IsFocused()) {
      if (player.pressed("Inventory")) GameManager::Instance->ShowInventory(i);
      if (player.pressed("Pause")) GameManager::Instance->ShowPauseMenu(i);
    }
    // Comes after ReadCombat, which therefore sees RT_pressed as the last frame left it.
    readPlainKeys(player, InputData(i));
  }
  // Needs the records of all players, so it can't move into the loop.
  WindowLayer::sharePresses(*this);
}

void KeyBinding::ReadDirections(int index) {
  const Player& player = *GetPlayer(index);
  ::InputData& in = InputData(index);
  // Assigned, not added, so that the touch controls below start from the devices' own values and
  // nothing piles up over several calls.
  in.movementDirection = {player.axis("MoveHorizontal"), player.axis("MoveVertical")};
  if (index == 0 && SettingsManager::Instance) {
    const InputTypes type = SettingsManager::input_type();
    if (type == InputTypes::STICK) {
      // Searched for again in each call until found, as the control may not exist yet.
      if (!movementStick)
        if (const auto stick = engine::findByName("Movement"))
          movementStick = stick->get<engine::TouchStick>();
      if (movementStick) in.movementDirection += movementStick->tilt();
    }
    if (type == InputTypes::ARROWS && MovementArrows::Instance)
      in.movementDirection += MovementArrows::Instance->Direction();
  }
  in.rotateDirection = {player.axis("RotationHorizontal"), player.axis("RotationVertical")};
  in.mouseScrollWheel = player.axis("MouseScrollWheel");
}

void KeyBinding::ReadCombat(int index) {
  PlayerInputManager& dispatcher = *PlayerInputManager::Instance;
  const Fight fight{dispatcher, GameManager::Instance->Player_Mine(index), *GetPlayer(index),
                    InputData(index), dispatcher.tempInverseLockOn.at(std::size_t(index))};
  for (const AttackKeys& keys : attacks) {
    fight.attack(keys);
    fight.attackWhileAiming(keys);
  }
  if (fight.player.pressed("ActionDush")) dispatcher.Roll(fight.hero);
  // With RT_pressed in a connected game, the lock-on key has another use, so the target stays as
  // it is.
  const bool opensChat = fight.in.RT_pressed && engine::net::connected();
  if (fight.player.pressed("ActionLockOn") && !opensChat) dispatcher.UpdateTarget(fight.hero);
  if (fight.player.pressed("UIPrevRightTop")) dispatcher.RightTopBarPrev(index);
  if (fight.player.pressed("UINextRightTop")) dispatcher.RightTopBarNext(index);
  // Must come before aim(), which has the last word and clears the inversion while the stick is
  // tilted.
  fight.invertLockOn();
  // Comes after the attacks, so they see RStickActive from the frame before. In the frame in which
  // the stick is let go, a release of an aimed attack is therefore still handled by
  // attackWhileAiming.
  fight.aim();
  if (!fight.player.pressed("ActionInteract")) return;
  // Without this flag, letGoOfUseKey would not pass the release on. As that runs earlier in
  // GetInput, the release follows in the next frame at the earliest, even for a quick tap.
  fight.in.interactPressed = true;
  dispatcher.offers.at(std::size_t(index)).pressKey(true);
}

// --- Switching between devices ---

static KeyBinding::GamepadType styleOf(const std::string& model) {
  const auto names = [&](std::initializer_list<const char*> words) {
    return std::ranges::any_of(words,
                               [&](const char* word) { return model.find(word) != model.npos; });
  };
  using enum KeyBinding::GamepadType;
  // Looks for parts of the name, and upper and lower case matter. "Nintendo Switch Pro Controller"
  // gives Switch; a name without any of these words gives XBox.
  if (names({"PS3", "PS4", "PS5", "DualShock", "DualSense", "Sony"})) return PS4;
  return names({"Nintendo", "Switch", "Joy-Con"}) ? Switch : XBox;
}

// Until the player selects a style, the pictures are those of the connected gamepad.
static void followGamepad(KeyBinding& keys, const Player& player) {
  if (FileBasedPrefs::GetInt(keys::gamepadStyle_forced, -1) != -1 || player.pads.empty()) return;
  const auto& all = engine::input::gamepads();
  const auto pad = std::ranges::find(all, player.pads.front(), &engine::input::Gamepad::id);
  // If the style is the same, nothing is stored and the icons aren't searched for again, which
  // would otherwise happen on each release.
  if (pad == all.end() || styleOf(pad->model) == keys.activeGamepadType) return;
  keys.activeGamepadType = styleOf(pad->model);
  // Stored under its own key, not as the forced style, as that would end the following.
  storeOption(keys::gamepadStyle, int(keys.activeGamepadType));
  if (const auto settings = SettingsManager::Instance)
    controls::setSilently(settings->inp_gamepadIconsType, int(keys.activeGamepadType));
  keys.ForcedUpdateAllIcons();
}

// Changes to the device that the player has used last. With two players, devices stay as assigned,
// unless the first player has a gamepad, too.
void KeyBinding::CheckLastInput(int index) {
  using engine::input::Device;
  const Player& player = *GetPlayer(index);
  if (!player.lastDeviceReleased()) return;
  // The first player's gamepad matters here because InputType lets only that player change devices
  // in split screen. For the second, just pictures and cursor are updated.
  const bool canChange =
      _splitScreenMod == SplitScreenMod::SinglePlayer || (index == 0 && !player.pads.empty());
  if (player.lastDevice() == Device::Gamepad) {
    // Both halves of the screen use the same pictures.
    if (index == 0 || GetPlayer(0)->pads.empty()) followGamepad(*this, player);
    if (canChange) SwitchToGamepad();
    RevealCursor();
  } else if (player.lastDevice() == Device::Keyboard && SupportsDesktopInputAutoSwitch()) {
    if (CustomCursorManager::Instance) CustomCursorManager::Instance->SetVisible(true);
    if (canChange) SwitchToKeyboard();
  }
}

// The main menu has no SettingsManager.
static void storeInput(InputTypes type) {
  // With a SettingsManager, its setter runs only if the type changes. If it is the same, the
  // number is simply stored again.
  if (SettingsManager::Instance && SettingsManager::input_type() != type)
    SettingsManager::Instance->Inp_SetInputType(int(type));
  else
    storeOption(keys::input, int(type));
}

void KeyBinding::SwitchToGamepad() {
  if (SettingsManager::inp_autoSwitchGamepad()) {
    _isGamepad = true;
    storeInput(InputTypes::GAMEPAD);
    // Has an effect only for a single player: in split screen, CheckLastInput calls this just for
    // a first player who already has a gamepad.
    if (GetPlayer(0)->pads.empty()) GiveJoystick(1, 0);
  } else if (FileBasedPrefs::GetInt(keys::inp_autoSwitch, 1) == 1) {
    _isGamepad = true;  // only in this frame
  }
}

void KeyBinding::SwitchToKeyboard() {
  // Set directly as well, because a single player's UsesGamepad reads this flag and would
  // otherwise be wrong for the rest of the frame.
  _isGamepad = false;
  storeInput(InputTypes::PC);
}

// On phones, a touch switches back to the touch controls. But a connected gamepad stays in use, so
// that players can tap to open a window.
void KeyBinding::SwitchToTouch() {
  const auto settings = SettingsManager::Instance;
  // Relies on the order of InputTypes: types below GAMEPAD are left alone, GAMEPAD and those above
  // it are replaced.
  if (engine::platform::device() != engine::platform::Device::Phone || !settings ||
      SettingsManager::input_type() < InputTypes::GAMEPAD || !GetPlayer(0)->pads.empty() ||
      !GameManager::isInGame())
    return;
  // Counts touches that begin in this frame. A finger that was already down changes nothing.
  if (std::ranges::any_of(engine::input::touches(), &engine::input::Touch::began))
    settings->Inp_SetInputType(int(SettingsManager::touchType()));
}

void KeyBinding::RevealCursor() {
  const Vec2 at = MousePosition();
  // A position of exactly zero counts as no mouse, and lastMousePosition stays unchanged.
  if (at == Vec2{} || !SupportsDesktopMouseCursor()) return;
  // Unscaled, so that the cursor can also appear while the game is paused.
  const float now = float(engine::time::unscaledNow());
  if (now > mouseTimer) {
    // The length is squared, so the mouse must move by more than about 3.2 pixels: 3 and 1 give
    // 10, which is not enough, while 3 and 2 give 13.
    if (!engine::input::cursorVisible() && (at - Vec2(lastMousePosition)).squaredLength() > 10) {
      engine::input::cursorLocked(false);
      engine::input::cursorVisible(true);
    }
    // After a check at second 10, the next one comes after second 13, whether or not the cursor
    // was shown.
    mouseTimer = now + 3;
  }
  // Updated in calls without a check too, so the distance is measured from the previous call and
  // not from the last check.
  lastMousePosition = at;
}
