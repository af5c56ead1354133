#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/input/devices.h"
#include "game/input/glyphs.h"

// A row for an action, or one direction of it, with a button for each device of the first player.
class KeyContainer : public engine::Component {
 public:
  engine::Ref<engine::Label> title;
  engine::Ref<engine::Button> bindingButton1, bindingButton2;  // keyboard, mouse
  engine::Ref<engine::Button> gamepadBindingButton;
  std::string action;
  AxisRange axisRange = AxisRange::Full;

  void Setup(const std::string& actionName, AxisRange range, const std::string& displayName);
  void UpdateBindingButtonText();
  void OnBindingButtonClicked(int index);  // 0: keyboard, 1: mouse
  void OnBindingButtonClickedForJoystick();

  void disabled() override;

 private:
  bool isOfRow(const engine::input::Binding& binding) const;
  void listen(engine::input::Device device, const engine::Ref<engine::Button>& button);
  engine::Routine InputTimer(engine::Ref<engine::Button> button, engine::input::Device device);
  void OnInputMapped(engine::input::Binding captured);
  void OnStopped();

  bool listens_ = false;
};

// The list where the first player can change keys and buttons.
class KeyBinding_UI : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> KeyContainer_Template;
  engine::Ref<engine::SceneObject> ContainerTransform;  // its children are named "0", "1", …
  engine::Ref<engine::ScrollBar> VerticalScroll;
  engine::Ref<engine::Control> belowList;  // selected after the last row
  int containerSize = 0;                   // number of rows
  // The terms are "Settings/KeyBinding/Actions/" + name, with "_Positive" or "_Negative" for axes.
  std::vector<std::string> axisMovement{"MoveHorizontal", "MoveVertical"};
  std::vector<std::string> desiredActionNames;
  std::vector<std::string> desiredActionNames_onlyGamepad;

  void RemapperInitialize();
  void PopulateActionList();
  void Initialize();  // updates the list after changes
  void Nav(int i);
  void SelectVertical(const engine::SceneObject& row);

 private:
  void fillRow(int index, const std::string& action, AxisRange range);
  engine::Routine scrollTo(float target);

  engine::RoutineHandle tempRoutine;
};
