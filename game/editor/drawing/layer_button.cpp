#include "game/editor/drawing/layer_button.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/layer_window.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/floor_layer.h"

COMPONENT(InEditor_UI_LayerButton, _btn_SelectLayer, _btn_ShowLayer, _btn_Preferences, ShowLayer,
          ShowPreferences)

void InEditor_UI_LayerButton::SetAsLayerButton(std::function<void()> action,
                                               std::shared_ptr<FloorLayer> layerData) {
  object().name = layerData->layerID;
  _btn_SelectLayer->onClick.add(this, std::move(action));
  ChangeButtonText(layerData->layerID);
  _layerData = std::move(layerData);
}

void InEditor_UI_LayerButton::SetAsPlusButton(std::function<void()> action) {
  object().name = "[+]";
  _btn_SelectLayer->onClick.add(this, std::move(action));
  _btn_ShowLayer->object().setActive(false);
  _btn_Preferences->object().setActive(false);
  ChangeButtonText("[+]");
}

// Includes inactive labels, because another tab may be open.
static engine::Label& labelOf(const engine::Button& button) {
  return *button.object().getInChildren<engine::Label>(engine::SceneObject::Inactive::Include);
}

void InEditor_UI_LayerButton::SetSelectedState(bool selected) {
  const engine::Colour colour = selected ? engine::Colour() : engine::Colour{0.5f, 0.5f, 0.5f, 1};
  _btn_SelectLayer->get<engine::Image>()->colour = colour;
  labelOf(*_btn_SelectLayer).colour = colour;
}

void InEditor_UI_LayerButton::ChangeButtonText(const std::string& newString) {
  labelOf(*_btn_SelectLayer).text(engine::plainText(shownName(newString)));
}

std::string InEditor_UI_LayerButton::shownName(const std::string& layerID) {
  const bool isOwn = !layerID.starts_with("Layer [");  // named by the author
  return isOwn ? layerID : inPlayersLanguage(layerID);
}

void InEditor_UI_LayerButton::ShowLayer() {
  _show = !_show;
  _btn_ShowLayer->object().child(0)->get<engine::Image>()->setEnabled(_show);
  if (const auto editor = InEditor_Manager::Instance)
    editor->ShowTileFloorLayer(_layerData->layerIndex, _show);
}

void InEditor_UI_LayerButton::ShowPreferences() {
  InEditor_System::Instance->LayerPreferences->ShowWindow(_layerData);
}
