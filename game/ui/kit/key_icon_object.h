#pragma once

#include <vector>

#include "engine/core/component.h"

// The pictures of one button for the three styles of gamepads.
struct KeyIconData {
  NESTED_ENUM(KeyID, Arrow_Top = 0, Arrow_Right = 1, Arrow_Down = 2, Arrow_Left = 3, Btn_Y = 4,
              Btn_B = 5, Btn_A = 6, Btn_X = 7, L1 = 8, L2 = 9, R1 = 10, R2 = 11, L3 = 12, R3 = 13,
              LeftStick = 14, RightStick = 15, Select = 16, Pause = 17)

  KeyID ID = KeyID::Arrow_Top;
  engine::Ref<engine::Picture> icon_XBox, icon_PS4, icon_Switch;
};

// The pictures of all gamepad buttons.
class KeyIconsContainer : public engine::Component {
 public:
  static constexpr int createdOrder = 1;
  static engine::Ref<KeyIconsContainer> Instance;

  std::vector<KeyIconData> DATA;

  // Returns the picture for the gamepad in use. Empty without a container or an entry for it.
  static engine::Ref<engine::Picture> GetKeyIcon(
      KeyIconData::KeyID ID, const engine::Ref<KeyIconsContainer>& container = Instance);
  engine::Ref<engine::Picture> GetKeyIconManual(KeyIconData::KeyID ID) {
    return GetKeyIcon(ID, this);
  }
  void FillDataList();  // adds an empty entry for each button

  void created() override { Instance = this; }
};

// Shows a fixed gamepad button. For the button of an action, use ActionKey.
class KeyIconObject : public engine::Component {
 public:
  KeyIconData::KeyID ID = KeyIconData::KeyID::Arrow_Top;
  bool autoHide = true;  // only visible with a gamepad
  engine::Ref<engine::Image> _image;

  void Refresh();
  void ManualChange(KeyIconData::KeyID newID);

  void enabled() override { Refresh(); }

 private:
  engine::Routine showIcon();
};
