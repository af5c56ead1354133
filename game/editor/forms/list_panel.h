#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"

// A list in a window, with buttons to add, copy and paste entries.
class EditorListPanel : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _listRoot;  // parent of the rows
  engine::Ref<engine::SceneObject> _rowPrefab;
  engine::Ref<engine::Button> _btnAdd, _btnCopy, _btnPaste;
  engine::Ref<engine::Label> _txtHint;

  const auto& ListRoot() const { return _listRoot; }
  const auto& RowPrefab() const { return _rowPrefab; }
  const auto& AddButton() const { return _btnAdd; }
  const auto& CopyButton() const { return _btnCopy; }
  const auto& PasteButton() const { return _btnPaste; }
  const auto& HintLabel() const { return _txtHint; }

  // The functions of the buttons, and which buttons are enabled.
  struct Actions {
    std::function<void()> add, copy, paste;
  };
  struct Allowed {
    bool add, copy, paste;
  };
  void bind(const Actions& actions);
  void allow(const Allowed& allowed);
  void hint(const std::string& text);
};
