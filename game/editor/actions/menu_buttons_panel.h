#pragma once

#include "engine/core/component.h"

// Where the action editor lists the buttons of a menu that an author makes.
class InEditor_UI_CustomMenuButtonsPanel : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _listRoot;  // of the rows
  engine::Ref<engine::SceneObject> _rowPrefab;
  engine::Ref<engine::Button> _btnAdd, _btnCopy, _btnPaste;
  engine::Ref<engine::Label> _txtHint;

  const auto& ListRoot() const { return _listRoot; }
  const auto& RowPrefab() const { return _rowPrefab; }
  const auto& AddButton() const { return _btnAdd; }
  const auto& CopyButton() const { return _btnCopy; }
  const auto& PasteButton() const { return _btnPaste; }
  const auto& HintLabel() const { return _txtHint; }
};
