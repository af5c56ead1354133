/*
 * Manages the parts of KeyBinding that are not read in each frame: who holds which gamepad at the
 * start, the stored bindings, which device a player counts as using, button captions and
 * vibration. created() hands out the gamepads, and enabled() loads the bindings into the engine's
 * input players, which hold them from then on; SaveBindings writes them back as text. The answers
 * about devices combine the stored input type, the split screen mode and the players' lists of
 * gamepads, so they can change from frame to frame. Vibrate is static and runs one routine at a
 * time on Instance.
 */
#include "game/input/key_binding.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/input/touch_stick.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/pc_platform_input.h"
#include "game/input/player_input_manager.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(KeyBinding, activeGamepadType)

engine::Ref<KeyBinding> KeyBinding::Instance;

namespace input = engine::input;

void KeyBinding::created() {
  // The instance from the last scene is kept, as it knows the second player.
  if (Instance && Instance != this) return engine::destroy(engine::Ref<engine::Component>(this));
  Instance = this;
  if (!object().parent()) engine::scenes::keep(&object());

  // GetInput skips the presses of a player whose flag is off, so the second player has no effect
  // until activated.
  for (int i = 0; i < playersCount(); ++i) GetPlayer(i)->playing = i == 0;
  // A forced style, if not -1, wins over the one that followGamepad stores.
  const int forced = FileBasedPrefs::GetInt(keys::gamepadStyle_forced, -1);
  const int style = forced == -1 ? FileBasedPrefs::GetInt(keys::gamepadStyle, 0) : forced;
  // A stored number without an enum name becomes 0, as GetButtonTitle uses the style as a column
  // index: 3 would be past its last column, 2.
  activeGamepadType = GamepadType(engine::enumTable<GamepadType>().name(style) ? style : 0);
  _isGamepad = FileBasedPrefs::GetInt(keys::input, 0) == int(InputTypes::GAMEPAD);
  input::touchIsMouse = false;  // phones have their own touch controls
  PcMouseBridge::ApplyPcOnlyTouchMouseSimulation();
  // Alone, the first player takes even the second's last gamepad. In split screen, the second
  // needs two, so that one is left: with a single gamepad, nothing moves.
  const std::size_t spare = _splitScreenMod == SplitScreenMod::SinglePlayer ? 1 : 2;
  if (GetPlayer(0)->pads.empty() && GetPlayer(1)->pads.size() >= spare) GiveJoystick(1, 0);
}

namespace {

// Adds the key F for the special attack to bindings stored by older versions, which only had the
// middle mouse button. Bindings that the player has changed are kept.
void addKeyOfSpecial(input::Player& player) {
  const input::Binding key{"AttackSpecial", input::Device::Keyboard, "F"};
  std::vector<input::Binding> bindings = player.bindings();
  const auto wheel = std::ranges::find_if(bindings, [&](const input::Binding& old) {
    return old.action == key.action && old.element == "Middle";
  });
  // F may already serve another action, or the special attack may have another key. In both cases,
  // nothing is added.
  const bool isTaken = std::ranges::any_of(bindings, [&](const input::Binding& old) {
    return old.device == key.device && (old.element == key.element || old.action == key.action);
  });
  if (wheel == bindings.end() || isTaken) return;
  // The iterator is still valid, as nothing has changed the vector since the search.
  bindings.insert(wheel, key);
  player.bind(std::move(bindings));
}

}  // namespace

void KeyBinding::enabled() {
  LoadBindings();
  // Happens once: the defaults replace the bindings just loaded. Without the flag, the player's
  // changes would be lost at each start.
  if (FileBasedPrefs::GetInt(keys::bindingsWereReset, 0) == 0) {
    Button_RemoveBinding();
    FileBasedPrefs::SetInt(keys::bindingsWereReset, 1);
  }
  // Must follow the load and the reset, as it edits what they leave. The flag is set even if no
  // key was added, so a player who later removes F doesn't get it back.
  if (FileBasedPrefs::GetInt(keys::specialHasKey, 0) != 0) return;
  for (int i = 0; i < playersCount(); ++i) addKeyOfSpecial(*GetPlayer(i));
  SaveBindings();
  storeOption(keys::specialHasKey, 1);
}

// Runs when focus is lost and when it is gained, as a release in another window may go unnoticed
// here.
void KeyBinding::focusChanged(bool) {
  for (::InputData& in : _inputData) in.Reset();
}

// --- Players ---

engine::input::Player* KeyBinding::GetPlayer(int i) {
  return i >= 0 && i < input::playerCount ? &input::player(i) : nullptr;
}

int KeyBinding::playersCount() const { return input::playerCount; }

bool KeyBinding::canConnectPlayer() const {
  return !GetPlayer(0)->pads.empty() || !GetPlayer(1)->pads.empty();
}

bool KeyBinding::isGamepad() const { return UsesGamepad(_lastActivePlayer); }

InputTypes KeyBinding::InputType(int player) const {
  const InputTypes type = SettingsManager::input_type();
  if (_splitScreenMod == SplitScreenMod::SinglePlayer) return type;
  if (player != 0) return InputTypes::GAMEPAD;
  // Without a gamepad of their own, the first player can't be meant by a stored GAMEPAD, so that
  // counts as PC. Other types stay.
  if (GetPlayer(0)->pads.empty()) return type == InputTypes::GAMEPAD ? InputTypes::PC : type;
  const bool holdsGamepad = _splitScreenMod == SplitScreenMod::TwoGamepads &&
                            GetPlayer(0)->lastDevice() == input::Device::Gamepad;
  return holdsGamepad ? InputTypes::GAMEPAD : type;
}

bool KeyBinding::UsesGamepad(int player) const {
  // The second player never has a keyboard, even if the gamepad is disconnected.
  if (player > 0 && _splitScreenMod != SplitScreenMod::SinglePlayer) return true;
  // Alone, the flag counts and not the stored type, because SwitchToGamepad can set it for a
  // single frame.
  const bool wanted = _splitScreenMod == SplitScreenMod::SinglePlayer
                          ? _isGamepad
                          : InputType(player) == InputTypes::GAMEPAD;
  return wanted && !GetPlayer(player)->pads.empty();
}

// --- Captions ---

void KeyBinding::ForcedEnableGamepad(bool enabled) {
  // Lasts until the next GetInput, which reads the flag from the stored setting again.
  _isGamepad = enabled;
  ForcedUpdateAllIcons();
}

void KeyBinding::ForcedUpdateAllIcons() {
  // Inactive icons are included, so that windows closed now show the right pictures once opened.
  icons = engine::findAll<KeyIconObject>(engine::SceneObject::Inactive::Include);
  for (const engine::Ref<KeyIconObject>& icon : icons)
    if (icon) icon->Refresh();
  if (!PlayerInputManager::Instance || !GameManager::Instance) return;
  for (int i = 0; i < activePlayersCount(); ++i) {
    PlayerInputManager::Instance->UpdateSlots(i);
  }
}

bool KeyBinding::SupportsDesktopInputAutoSwitch() { return PcPlatformInput::IsActive(); }

bool KeyBinding::SupportsDesktopMouseCursor() { return PcPlatformInput::IsActive(); }

engine::Vec2 KeyBinding::MousePosition() { return input::mouse(); }

std::string KeyBinding::GetButtonTitle(int id) {
  constexpr int first = 4;  // id of Y, as in KeyIconData::KeyID
  // Rows are the ids 4 to 11, columns the values of GamepadType. Id 6 on Switch is row 2, column
  // 2: "B".
  static const char* const titles[][3] = {
      {"Y", "<sprite name=PS4 Controller Updated_68>", "X"},
      {"B", "<sprite name=PS4 Controller Updated_78>", "A"},
      {"A", "X", "B"},
      {"X", "<sprite name=PS4 Controller Updated_58>", "Y"},
      {"LB", "<sprite name=PS4 Controller Updated_29>", "L"},
      {"LT", "<sprite name=PS4 Controller Updated_9>", "ZL"},
      {"RB", "<sprite name=PS4 Controller Updated_39>", "R"},
      {"RT", "<sprite name=PS4 Controller Updated_19>", "ZR"},
  };
  if (id < first || id >= first + int(std::size(titles))) return "";
  const GamepadType style = Instance ? Instance->activeGamepadType : GamepadType::XBox;
  return titles[id - first][int(style)];
}

// --- Stored bindings: a line for each player, all the same ---

void KeyBinding::LoadBindings() {
  const std::string stored = FileBasedPrefs::GetString(keys::Bindings, "");
  if (stored.empty()) return;
  saveData = stored;
  // Older versions could only change the first player's bindings.
  const std::string first = stored.substr(0, stored.find('\n'));
  // Without a line break, find returns npos and the whole text is the first line.
  for (int i = 0; i < playersCount(); ++i) GetPlayer(i)->bindingsText(first);
}

void KeyBinding::SaveBindings() {
  saveData.clear();
  for (int i = 0; i < playersCount(); ++i) saveData += GetPlayer(i)->bindingsText() + '\n';
  storeOption(keys::Bindings, saveData);
}

void KeyBinding::Button_RemoveBinding() {
  for (int i = 0; i < playersCount(); ++i) GetPlayer(i)->resetBindings();
  SaveBindings();
  ForcedUpdateAllIcons();
}

void KeyBinding::OnFinishBinding() {
  if (SettingsManager::Instance) SettingsManager::Instance->Inp_CloseKeyBinding();
}

// --- Vibration ---

static void setMotors(int playerID, float power) {
  constexpr float atMost = 1;  // seconds, in case nothing switches them off
  for (int i = 0; i < input::playerCount; ++i)
    if (playerID == i || (playerID == KeyBinding::everybody && i < KeyBinding::localPlayerCount()))
      for (int pad : KeyBinding::GetPlayer(i)->pads) input::rumble(pad, power, power, atMost);
}

void KeyBinding::Vibrate(float intensity, float time, bool UI, int playerID) {
  if (!Instance || !SettingsManager::NeedVibration(UI) || !Fading::GameStarted()) return;
  // setMotors doesn't know actingPlayer: -2 equals no index, so nothing would vibrate.
  if (playerID == actingPlayer) playerID = Instance->lastActivePlayer();
  // Stopping the old routine skips its last step, which switches the motors off. So this is done
  // here for the players whom the new routine won't reach.
  if (Instance->VibrateRoutineTemp && playerID != everybody)
    for (int i = 0; i < Instance->playersCount(); ++i)
      if (i != playerID) setMotors(i, 0);
  Instance->stop(Instance->VibrateRoutineTemp);
  Instance->VibrateRoutineTemp = Instance->start(
      Instance->VibrateRoutine(intensity * SettingsManager::VibrationIntensity(), time, playerID));
}

engine::Routine KeyBinding::VibrateRoutine(float intensity, float time, int playerID) {
  // Of several calls in one frame, the last one counts, as each stops the routine before it gets
  // past this line.
  co_await engine::nextFrame();
  setMotors(playerID, intensity * engine::cosmeticRandom().range(0.8f, 1.2f));
  // A time of 2 becomes 0.4, which is below the limit in setMotors, so the motors are switched off
  // by the next line and not by that limit.
  co_await engine::realSeconds(std::clamp(time, 0.f, 0.4f));
  setMotors(playerID, 0);
}
