#pragma once

#include "engine/core/component.h"

// The list of variables in their window, with buttons to switch between global and local ones.
class InEditor_UI_ScenarioVariablesPanel : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _listRoot, _rowPrefab;
  engine::Ref<engine::Button> _btnAdd, _btnScopeGlobal, _btnScopeLocal;
  engine::Colour _scopeSelectedGraphicColor{1, 1, 1, 1};
  engine::Colour _scopeUnselectedGraphicColor{0.55f, 0.55f, 0.55f, 1};
  engine::Ref<engine::Label> _txtHint;

  const auto& ListRoot() const { return _listRoot; }
  const auto& RowPrefab() const { return _rowPrefab; }
  const auto& AddButton() const { return _btnAdd; }
  const auto& ScopeGlobalButton() const { return _btnScopeGlobal; }
  const auto& ScopeLocalButton() const { return _btnScopeLocal; }
  const auto& HintLabel() const { return _txtHint; }

  void SetScopeVisual(bool globalSelected);

 private:
  void ApplyScopeButtonTone(const engine::Ref<engine::Button>& button, bool selected);
};
