/*
 * Fills one branch row of a Switch: title, action count, value control and four buttons. SetupCase
 * shows either the text input or the combo box, while SetupDefault hides both, because Default has
 * no value to compare. Both first store the suppression predicate and look up the combo box, since
 * the later steps use them. Edits of the value pass through the predicate when they happen, but
 * the buttons call their actions directly.
 */
#include "game/editor/rows/switch_branch_row.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/forms/in_use.h"
#include "game/editor/rows/combobox_row.h"

COMPONENT(InEditor_UI_DynamicSwitchBranchRow, _txtTitle, _txtActionCount, _inputValue,
          _dropdownValue, _valueDropdownRoot, _btnOpen, _btnMoveUp, _btnMoveDown, _btnDelete,
          _txtOpenLabel, _txtMoveUpLabel, _txtMoveDownLabel, _txtDeleteLabel)

using engine::Ref;
using Row = InEditor_UI_DynamicSwitchBranchRow;

void Row::SetupCase(const Case& branch, const Predicate& isSuppressed) {
  // The value callbacks read this member when they run, so they follow the predicate of the latest
  // setup.
  _isSuppressed = isSuppressed;
  EnsureValueControlsResolved();
  write(_txtTitle, branch.title);
  write(_txtActionCount, branch.actionCountText);
  branch.useDropdown ? ConfigureDropdown(branch) : ConfigureInput(branch);
  ConfigureActionButton(_btnOpen, _txtOpenLabel, "О", branch.onOpen, true);
  ConfigureActionButton(_btnMoveUp, _txtMoveUpLabel, "↑", branch.onMoveUp, branch.canMoveUp);
  ConfigureActionButton(_btnMoveDown, _txtMoveDownLabel, "↓", branch.onMoveDown,
                        branch.canMoveDown);
  ConfigureActionButton(_btnDelete, _txtDeleteLabel, "X", oncePerDoubleClick(branch.onDelete),
                        branch.canDelete);
}

void Row::SetupDefault(const std::string& title, const std::string& actionCountText,
                       const Action& onOpen, const Predicate& isSuppressed) {
  _isSuppressed = isSuppressed;
  EnsureValueControlsResolved();
  // Not translated here, because "Default" has another meaning in dropdowns.
  if (_txtTitle) _txtTitle->text(title);
  write(_txtActionCount, actionCountText);
  SetValueDropdownVisible(false);
  showInput(false);
  ReleaseDropdownBindings();
  ConfigureActionButton(_btnOpen, _txtOpenLabel, "О", onOpen, true);
  // With visible = false, the button is hidden and loses its callback, so the empty action is
  // never used.
  ConfigureActionButton(_btnMoveUp, _txtMoveUpLabel, "↑", {}, false);
  ConfigureActionButton(_btnMoveDown, _txtMoveDownLabel, "↓", {}, false);
  ConfigureActionButton(_btnDelete, _txtDeleteLabel, "X", {}, false);
}

void Row::EnsureValueControlsResolved() {
  // An assigned combo box is kept. The search includes inactive objects, because the dropdown may
  // be hidden at this moment.
  if (!_dropdownValue)
    _dropdownValue =
        object().getInChildren<engine::ComboBox>(engine::SceneObject::Inactive::Include);
}

void Row::ConfigureActionButton(const Ref<engine::Button>& button, const Ref<engine::Label>& label,
                                const std::string& defaultLabel, const Action& onClick,
                                bool visible) {
  if (!button) return;
  // Done before the return below, so that a hidden button doesn't keep the action of an earlier
  // setup.
  listen(button, visible ? onClick : Action());
  button->object().setActive(visible);
  if (!visible) return;
  write(label, defaultLabel);
  // A visible button without an action stays in its place but can't be pressed.
  button->interactable(bool(onClick));
}

void Row::ConfigureInput(const Case& branch) {
  // The other control is released and hidden before the check for a missing input, so even an
  // incomplete row doesn't show an old dropdown.
  ReleaseDropdownBindings();
  SetValueDropdownVisible(false);
  if (!_inputValue)
    return engine::log::warning(
        "[DynamicForm] SwitchBranchRow: assign _inputValue on the row prefab.", this);
  showInput(true);
  _inputValue->text(branch.value);
  writePlaceholder(_inputValue, branch.valuePlaceholder);
  // A reference here, but the lambda below captures a copy of the function, so it doesn't depend
  // on the branch after this call.
  const TextAction& commit = branch.onValueCommitted;
  listen(
      _inputValue, !commit ? TextAction() : [this, commit](const std::string& text) {
        if (!(_isSuppressed && _isSuppressed())) commit(text);
      });
}

void Row::ConfigureDropdown(const Case& branch) {
  listen(_inputValue, {});
  showInput(false);
  if (!_dropdownValue)
    return engine::log::warning(
        "[DynamicForm] SwitchBranchRow: assign _dropdownValue on the row prefab.", this);
  SetValueDropdownVisible(true);
  // Compares without regard to case and lowers the wanted value just once. With the options
  // "false" and "true", a stored "TRUE" gives index 1.
  const auto isSelected =
      [wanted = engine::texts::lower(branch.selectedDropdownValue)](const std::string& option) {
        return engine::texts::lower(option) == wanted;
      };
  const auto& options = branch.dropdownOptions;
  const auto selected = std::ranges::find_if(options, isSelected);
  // Without a match, the first option is shown, but the branch is not told about it.
  const int index = selected == options.end() ? 0 : int(selected - options.begin());
  InEditor_UI_ScenarioActionComboboxParamRow::fill(_dropdownValue, options, "true", index);
  // Removed before adding, so that a repeated setup doesn't report one choice twice.
  ReleaseDropdownBindings();
  _dropdownValue->onChosen.add(
      this, [this, onChanged = branch.onDropdownChanged](int, const std::string& option) {
        if (onChanged && !(_isSuppressed && _isSuppressed())) onChanged(option);
      });
}

void Row::showInput(bool visible) {
  if (_inputValue) _inputValue->object().setActive(visible);
}

void Row::SetValueDropdownVisible(bool visible) {
  // If there is a root, only the root is switched. A combo box that is itself inactive below it
  // stays inactive.
  if (_valueDropdownRoot)
    _valueDropdownRoot->setActive(visible);
  else if (_dropdownValue)
    _dropdownValue->object().setActive(visible);
}

void Row::ReleaseDropdownBindings() {
  // Removes the listeners registered with this row as their owner, not those of others.
  if (_dropdownValue) _dropdownValue->onChosen.removeAll(this);
}

void Row::ReleaseBindings() {
  listen(_inputValue, {});
  ReleaseDropdownBindings();
  for (const auto& button : {_btnOpen, _btnMoveUp, _btnMoveDown, _btnDelete}) listen(button, {});
}
