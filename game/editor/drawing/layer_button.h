#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/component.h"

struct FloorLayer;

// Selects a floor layer, hides or shows it, and opens its properties. The last button adds a layer.
class InEditor_UI_LayerButton : public engine::Component {
 public:
  engine::Ref<engine::Button> _btn_SelectLayer;
  engine::Ref<engine::Button> _btn_ShowLayer;  // its first child is visible while the layer is
  engine::Ref<engine::Button> _btn_Preferences;

  void SetAsLayerButton(std::function<void()> action, std::shared_ptr<FloorLayer> layerData);
  void SetAsPlusButton(std::function<void()> action);
  void SetSelectedState(bool selected);
  void ChangeButtonText(const std::string& newString);
  // Returns the name, translated unless the author has changed it.
  static std::string shownName(const std::string& layerID);
  void ShowLayer();
  void ShowPreferences();

 private:
  std::shared_ptr<FloorLayer> _layerData;
  bool _show = true;
};
