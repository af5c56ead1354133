#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/input/input_data.h"

class KeyIconObject;
enum class InputTypes : int;

namespace engine {
class TouchStick;
namespace input {
class Player;
}
}  // namespace engine

// Reads the devices of both local players, before other components ask for their input. The object
// is kept across scenes, and with it the assignment of devices.
class KeyBinding : public engine::Component {
 public:
  static constexpr int createdOrder = 1;

  NESTED_ENUM(GamepadType, XBox = 0, PS4 = 1, Switch = 2)
  NESTED_ENUM(SplitScreenMod, SinglePlayer = 0, TwoGamepads = 1, KeyboardAndGamepad = 2)

  static engine::Ref<KeyBinding> Instance;
  // Each player's inventory only covers that player's half.
  static inline bool _splitScreenHalfInventory = false;

  std::string saveData;
  std::vector<::InputData> _inputData = std::vector<::InputData>(2);
  bool _isGamepad = false;
  int _lastActivePlayer = 0;
  int _activePlayers = 1;
  GamepadType activeGamepadType = GamepadType::XBox;
  SplitScreenMod _splitScreenMod = SplitScreenMod::SinglePlayer;
  engine::Vec3 lastMousePosition;
  float mouseTimer = 0;
  std::vector<engine::Ref<KeyIconObject>> icons;
  engine::Ref<engine::TouchStick> movementStick;  // on touch screens
  engine::RoutineHandle VibrateRoutineTemp;

  void created() override;
  void enabled() override;
  void physicsStep() override;
  void frame() override;
  void focusChanged(bool focused) override;
  void GetInput();

  // Players
  ::InputData& InputData(int index) { return _inputData.at(std::size_t(index)); }
  ::InputData& InputData() { return InputData(_lastActivePlayer); }
  static engine::input::Player* GetPlayer(int i = 0);  // null: no such player
  int playersCount() const;
  bool canConnectPlayer() const;
  int activePlayersCount() const { return _activePlayers; }
  int activePlayers() const { return _activePlayers; }
  int lastActivePlayer() const { return _lastActivePlayer; }
  void lastActivePlayer(int index) { _lastActivePlayer = index; }
  bool isGamepad() const;  // for menus: whether the player who was last active uses one
  void isGamepad(bool gamepad) { _isGamepad = gamepad; }
  InputTypes InputType(int player) const;  // two local players use different devices
  bool UsesGamepad(int player) const;

  // Split screen
  SplitScreenMod splitScreenMod() const { return _splitScreenMod; }
  static int localPlayerCount();  // 1 on player maps, where the second player has no hero
  static bool menusUseGamepad() { return Instance && Instance->isGamepad(); }
  static bool isSplitScreen() {
    return Instance && Instance->_splitScreenMod != SplitScreenMod::SinglePlayer;
  }
  bool splitScreenHalfInventory() const { return _splitScreenHalfInventory; }
  void AutoAddSecondPlayer();
  void TrySetGamepadAsSecondPlayer();
  void AddPlayer();
  void RemovePlayer();
  void CheckSecondPlayer();
  void ActivatePlayer(int index, bool active);
  void ActivatePlayerOnly(int index);
  void ActivatePlayersAll(bool value);

  // Mode and captions
  void ForcedEnableGamepad(bool enabled);
  void ForcedUpdateAllIcons();
  static bool SupportsDesktopInputAutoSwitch();
  static bool SupportsDesktopMouseCursor();
  static engine::Vec2 MousePosition();  // in pixels
  static std::string GetButtonTitle(int id);

  // Bindings
  void LoadBindings();
  void SaveBindings();
  void Button_RemoveBinding();
  void OnFinishBinding();

  // Special values for playerID in Vibrate.
  static constexpr int everybody = -1,
                       actingPlayer = -2;  // actingPlayer: the last active player, for menus

  // intensity: 0 to 1. UI: whether the setting for menus applies, or the one for the game.
  static void Vibrate(float intensity, float time, bool UI, int playerID);

 private:
  void ReadDirections(int player);
  void ReadCombat(int player);
  void CheckLastInput(int player);
  void SwitchToGamepad();
  void SwitchToKeyboard();
  void SwitchToTouch();
  void GiveJoystick(int from, int to);  // gives away the first gamepad
  void PauseForLostGamepad();
  void RevealCursor();
  engine::Routine VibrateRoutine(float intensity, float time, int playerID);

  std::array<bool, 2> hadGamepad_{};
};
