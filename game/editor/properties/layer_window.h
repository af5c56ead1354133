#pragma once

#include <memory>
#include <string>

#include "game/editor/forms/editor_window.h"

struct FloorLayer;

// Edits a floor layer and its position among the others. Changes apply immediately.
class InEditor_UI_LayerProperties : public InEditor_UI_Window {
 public:
  engine::Ref<engine::TextInput> _layerID_InputField;
  engine::Ref<engine::Label> _layerNumber;
  engine::Ref<engine::Toggle> _tgl_canMove;
  engine::Ref<engine::Dropdown> _layerTypesDD;
  engine::Ref<engine::SceneObject> speedGroup;        // visible if creatures can walk on the layer
  engine::Ref<engine::Slider> _layerSpeedMod_Slider;  // 10 means a speed factor of 1
  engine::Ref<engine::TextInput> _layerSpeedMod_InputField;

  void created() override;
  void ShowWindow(const std::shared_ptr<FloorLayer>& layerData);
  void Btn_Close() override;

  // Callbacks of its controls
  void IF_OnChangeID(std::string text);
  void IF_OnChangeSpeedMod(std::string text);
  void Slider_OnChangeSpeedMod(float value);
  void TGL_OnChangeCanMove(bool on);
  void DD_OnChangeType(int index);
  void Btn_OnNumberDown() { moveLayer(false); }
  void Btn_OnNumberUp() { moveLayer(true); }
  void Btn_RemoveLayer();

 private:
  void ApplyLayerDataToUi();
  void moveLayer(bool up);

  std::shared_ptr<FloorLayer> _tempLayerData;  // null: closed
};
