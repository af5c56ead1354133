#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/types/enums.h"

// A group of the toolbar: its buttons, or the one that stands for them.
struct HideButtons {
  engine::Ref<engine::SceneObject> globalButton;
  std::vector<engine::Ref<engine::SceneObject>> hideButtons;
  bool _showed = false;

  void ShowButtons(bool show);
  void GlobalEnable(bool enable);
};

// The editor's toolbar. On narrow screens only one of its groups is open.
class InEditor_HideButtons_TopPanel : public engine::Component {
 public:
  NESTED_ENUM(HideButtonTabs, File = 0, View = 1, Edit = 2, Objects = 3, Brush = 4, OtherTools = 5)

  engine::Ref<engine::SceneObject> btn_CloseAllButtons;
  std::vector<HideButtons> buttons;  // one for each of HideButtonTabs

  void started() override;
  void ShowButtons(int index);  // -1: none
  void OnChangeDrawMod();       // another palette is open
};
