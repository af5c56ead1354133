/*
 * Declares the row for one branch of a Switch. SetupCase and SetupDefault are alternatives that
 * configure the same controls, and either can follow the other on the same row.
 */
#pragma once

#include "game/editor/forms/form_values.h"
#include "game/editor/rows/form_row.h"

namespace engine {
// A forward declaration is enough for the reference below. Code that calls the combo box must
// include its header.
class ComboBox;
}

// A branch of a Switch in a scenario: a case with its value, or Default.
class InEditor_UI_DynamicSwitchBranchRow : public InEditor_UI_DynamicFormRowBase {
 public:
  using Case = InEditor_DynamicSwitchBranchCase;

  engine::Ref<engine::Label> _txtTitle, _txtActionCount;
  engine::Ref<engine::TextInput> _inputValue;
  engine::Ref<engine::ComboBox> _dropdownValue;         // empty: the first one below the row
  engine::Ref<engine::SceneObject> _valueDropdownRoot;  // empty: the combo box itself
  engine::Ref<engine::Button> _btnOpen, _btnMoveUp, _btnMoveDown, _btnDelete;
  engine::Ref<engine::Label> _txtOpenLabel, _txtMoveUpLabel, _txtMoveDownLabel, _txtDeleteLabel;

  void SetupCase(const Case& branch, const Predicate& isSuppressed);
  void SetupDefault(const std::string& title, const std::string& actionCountText,
                    const Action& onOpen, const Predicate& isSuppressed);
  void ReleaseBindings() override;

 private:
  void EnsureValueControlsResolved();
  void ConfigureInput(const Case& branch);
  void ConfigureDropdown(const Case& branch);
  void ConfigureActionButton(const engine::Ref<engine::Button>& button,
                             const engine::Ref<engine::Label>& label,
                             const std::string& defaultLabel, const Action& onClick, bool visible);
  void showInput(bool visible);
  void SetValueDropdownVisible(bool visible);
  void ReleaseDropdownBindings();

  // Asked whenever the author edits the value; if it returns true, the edit is not reported. An
  // empty predicate suppresses nothing. The four buttons don't ask it.
  Predicate _isSuppressed;
};
