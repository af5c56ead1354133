#include "game/editor/conditions/variables_panel.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"

COMPONENT(InEditor_UI_ScenarioVariablesPanel, _listRoot, _rowPrefab, _btnAdd, _btnScopeGlobal,
          _btnScopeLocal, _scopeSelectedGraphicColor, _scopeUnselectedGraphicColor, _txtHint)

void InEditor_UI_ScenarioVariablesPanel::SetScopeVisual(bool globalSelected) {
  ApplyScopeButtonTone(_btnScopeGlobal, globalSelected);
  ApplyScopeButtonTone(_btnScopeLocal, !globalSelected);
}

void InEditor_UI_ScenarioVariablesPanel::ApplyScopeButtonTone(
    const engine::Ref<engine::Button>& button, bool selected) {
  if (!button) return;
  const auto face = button->graphic ? button->graphic : button->get<engine::Graphic>();
  if (face) face->colour = selected ? _scopeSelectedGraphicColor : _scopeUnselectedGraphicColor;
}
