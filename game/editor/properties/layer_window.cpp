#include "game/editor/properties/layer_window.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/drawing/layer_button.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_numbers.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/floor_layer.h"
#include "game/maps/model/map_model.h"

COMPONENT(InEditor_UI_LayerProperties, _layerID_InputField, _layerNumber, _tgl_canMove,
          _layerTypesDD, speedGroup, _layerSpeedMod_Slider, _layerSpeedMod_InputField, Btn_Close,
          Btn_OnNumberDown, Btn_OnNumberUp, Btn_RemoveLayer)

namespace {

using engine::texts::translate;
using Numbers = InEditor_DynamicFormNumberUtil;
constexpr float greatestSpeed = 2, unitsOfSlider = 10;

std::string numberText(float value) { return Numbers::FormatInputValue(value, {}); }

bool hasTiles(const QuarrydeepMap& map, int layer) {
  for (int y = 0; y < map.SizeY(); ++y)
    for (int x = 0; x < map.SizeX(); ++x)
      if (map.GetQdTile(x, y, layer)) return true;
  return false;
}

}  // namespace

// --- Showing a layer ---

void InEditor_UI_LayerProperties::created() {
  _layerTypesDD->options.clear();
  for (const auto& member : engine::enumTable<FloorSurfaceTypes>().members)
    _layerTypesDD->options.push_back(inPlayersLanguage(member.name));
  using Own = InEditor_UI_LayerProperties;
  _layerID_InputField->onEdited.add(this, &Own::IF_OnChangeID);
  _layerSpeedMod_InputField->onEdited.add(this, &Own::IF_OnChangeSpeedMod);
  _layerSpeedMod_Slider->onChanged.add(this, &Own::Slider_OnChangeSpeedMod);
  _tgl_canMove->onChanged.add(this, &Own::TGL_OnChangeCanMove);
  _layerTypesDD->onChanged.add(this, &Own::DD_OnChangeType);
}

void InEditor_UI_LayerProperties::ShowWindow(const std::shared_ptr<FloorLayer>& layerData) {
  if (!layerData) return;
  Show();
  _tempLayerData = layerData;
  ApplyLayerDataToUi();
}

void InEditor_UI_LayerProperties::ApplyLayerDataToUi() {
  const FloorLayer& layer = *_tempLayerData;
  _layerID_InputField->setSilent(InEditor_UI_LayerButton::shownName(layer.layerID));
  _layerNumber->text(std::to_string(layer.layerIndex));
  _layerTypesDD->setSilent(int(layer.layerType));
  _layerTypesDD->showValue();
  _tgl_canMove->setSilent(layer.canMove);
  speedGroup->setActive(layer.canMove);
  _layerSpeedMod_Slider->setSilent(layer.speedModifier * unitsOfSlider);
  _layerSpeedMod_InputField->setSilent(numberText(layer.speedModifier));
}

void InEditor_UI_LayerProperties::Btn_Close() {
  InEditor_UI_Window::Btn_Close();
  if (object().isActive()) return;  // kept open by a window opened from it
  _tempLayerData = nullptr;
  const auto editor = InEditor_Manager::Instance;
  if (editor && editor->CurrentMap && editor->CurrentMap->isInitialized())
    editor->UpdateTileLayerButtons();
}

// --- Changes ---

void InEditor_UI_LayerProperties::IF_OnChangeID(std::string text) {
  if (_tempLayerData) _tempLayerData->layerID = std::move(text);
}

void InEditor_UI_LayerProperties::IF_OnChangeSpeedMod(std::string text) {
  double speed = 0;
  if (!_tempLayerData || !Numbers::TryParse(text, false, speed)) return;
  _tempLayerData->speedModifier = std::clamp(float(speed), 0.f, greatestSpeed);
  _layerSpeedMod_Slider->setSilent(_tempLayerData->speedModifier * unitsOfSlider);
}

void InEditor_UI_LayerProperties::Slider_OnChangeSpeedMod(float value) {
  if (!_tempLayerData) return;
  _tempLayerData->speedModifier = std::clamp(value / unitsOfSlider, 0.f, greatestSpeed);
  _layerSpeedMod_InputField->setSilent(numberText(_tempLayerData->speedModifier));
}

void InEditor_UI_LayerProperties::TGL_OnChangeCanMove(bool on) {
  if (!_tempLayerData) return;
  _tempLayerData->canMove = on;
  speedGroup->setActive(on);
}

void InEditor_UI_LayerProperties::DD_OnChangeType(int index) {
  if (_tempLayerData) _tempLayerData->layerType = FloorSurfaceTypes(index);
}

void InEditor_UI_LayerProperties::moveLayer(bool up) {
  const auto editor = InEditor_Manager::Instance;
  if (!_tempLayerData || !editor) return;
  editor->ModifyLayerIndex(_tempLayerData, up);
  _layerNumber->text(std::to_string(_tempLayerData->layerIndex));
}

void InEditor_UI_LayerProperties::Btn_RemoveLayer() {
  const auto editor = InEditor_Manager::Instance;
  if (!_tempLayerData || !editor) return;
  const auto remove = [this, editor, layer = _tempLayerData] {
    editor->RemoveLayer(layer);
    Btn_Close();
  };
  const auto scenario = InEditor_UI_ScenarioWindow::TryGetInstance();
  if (!hasTiles(*editor->CurrentMap, _tempLayerData->layerIndex + 1) || !scenario) return remove();
  scenario->confirmPopup->Show(translate("UI/Editor/RemoveLayerWithTiles"),
                               translate("UI/Editor/RemoveLayer"), translate("UI/Warning/Cancel"),
                               remove, {}, InEditor_ConfirmPopupStyle::DestructiveConfirm);
}
