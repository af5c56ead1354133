/*
 * Creates, tracks and clears the rows of a form, and carries the keyboard focus over to the new
 * rows. spawnRow puts each row under the common parent and into _spawnedDynamicRowRoots.
 * ClearDynamicRows notes the focus before it destroys the listed rows, and lateFrame restores it
 * once new ones exist. The rest lets an interceptor veto closing, runs the button next to the
 * title and fills combo boxes.
 */
#include "game/editor/forms/form_window.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/rows/button_row.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/param_row.h"
#include "game/editor/rows/switch_branch_row.h"
#include "game/editor/rows/text_rows.h"
#include "game/editor/rows/toggle_rows.h"
#include "game/editor/rows/value_rows.h"

COMPONENT(InEditor_UI_DynamicEditorFormWindow, _formRowsRoot, _paramRowPrefab, _comboboxRowPrefab,
          _buttonRowPrefab, _toggleRowPrefab, _colorRowPrefab, _sectionHeaderRowPrefab,
          _infoBoxRowPrefab, _textAreaRowPrefab, _numberRowPrefab, _toggleGroupRowPrefab,
          _summaryButtonRowPrefab, _spacerRowPrefab, _separatorRowPrefab, _switchBranchRowPrefab,
          _btnSpecialAction, _imgSpecialActionIcon)

using engine::Ref;
using Form = InEditor_UI_DynamicEditorFormWindow;

// --- Rows ---

Form::Root Form::spawnRow(const Root& prefab, const char* prefabFieldName) {
  const std::string field = "'" + std::string(prefabFieldName) + "'";
  const std::string window = "'" + object().name + "'";
  // Both failures are logged and give an empty result, on which SpawnDynamicRow returns without
  // calling configure.
  if (!FormRowsRoot()) {
    engine::log::error("[DynamicForm] FormRowsRoot/contentRoot is not assigned on " + window +
                           ". Cannot spawn row " + field + ".",
                       this);
    return {};
  }
  if (!prefab) {
    engine::log::error("[DynamicForm] Missing row prefab " + field + " on " + window +
                           ". Assign it in the inspector or run Quarrydeep/UI/Build Dynamic Form "
                           "Row Prefabs.",
                       this);
    return {};
  }
  const Root row = engine::spawn(prefab, FormRowsRoot());
  // Rows are listed in order of creation, and the focus is remembered as an index into this list.
  RegisterDynamicRowRoot(row);
  return row;
}

void Form::RegisterDynamicRowRoot(const Root& rowRoot) {
  if (rowRoot) _spawnedDynamicRowRoots.push_back(rowRoot);
}

void Form::RegisterDynamicRow(const IInEditor_DynamicFormRow* row) {
  if (row) RegisterDynamicRowRoot(row->RowRoot());
}

void Form::ClearDynamicRows() {
  // This one template stands for the whole set: if it is present, no others are looked up.
  if (!_paramRowPrefab)
    CopyRowPrefabRefsFrom(engine::resources::find<Form>("ui/forms/form_window"));
  // Must come before the list is emptied, because it searches the rows for the selected object.
  rememberFocus();
  // The list is detached first, so rows added or cleared by a callback during the loop do not
  // disturb it.
  for (auto rows = std::exchange(_spawnedDynamicRowRoots, {}); !rows.empty(); rows.pop_back()) {
    const Root& root = rows.back();
    if (!root) continue;
    if (const auto row = root->get<IInEditor_DynamicFormRow>()) row->ReleaseBindings();
    engine::destroy(root);
  }
}

void Form::CopyRowPrefabRefsFrom(const Ref<Form>& source) {
  if (!source || source == this) return;
  // Keeps each template the window already has and takes only the empty ones from the source.
  const auto fill = [&](auto... fields) {
    ((this->*fields = this->*fields ? this->*fields : (*source).*fields), ...);
  };
  fill(&Form::_paramRowPrefab, &Form::_comboboxRowPrefab, &Form::_buttonRowPrefab,
       &Form::_toggleRowPrefab, &Form::_colorRowPrefab, &Form::_sectionHeaderRowPrefab,
       &Form::_infoBoxRowPrefab, &Form::_textAreaRowPrefab, &Form::_numberRowPrefab,
       &Form::_toggleGroupRowPrefab, &Form::_summaryButtonRowPrefab, &Form::_spacerRowPrefab,
       &Form::_separatorRowPrefab, &Form::_switchBranchRowPrefab);
}

// --- Focus ---

namespace {

Ref<engine::SceneObject> justPressed() {
  for (const engine::input::Touch& touch : engine::input::touches())
    if (touch.began) return engine::pointer::objectAt(touch.position);
  return engine::input::mousePressed(0) ? engine::pointer::objectAt(engine::input::mouse())
                                        : nullptr;
}

}  // namespace

void Form::rememberFocus() {
  Root selected = engine::selection::last();
  int fieldOf = 0;
  // A text field that is just being pressed may not be selected yet. It is remembered together
  // with the number of rows.
  if (const Root pressed = justPressed(); pressed && !selected)
    if (const auto field = pressed->getInParents<engine::TextInput>()) {
      selected = &field->object();
      fieldOf = int(_spawnedDynamicRowRoots.size());
    }
  // Leaves focus_ as it is, so clearing twice before lateFrame does not lose the place.
  if (!selected) return;
  for (std::size_t i = 0; i < _spawnedDynamicRowRoots.size(); ++i) {
    const Root& row = _spawnedDynamicRowRoots[i];
    if (!row || !selected->isBelow(*row)) continue;
    const auto controls = row->getAllInChildren<engine::Control>();
    const auto isIt = [&](const auto& control) { return selected == &control->object(); };
    // If the selected object is not a control itself, the index equals the number of controls, and
    // lateFrame limits it to the last usable one.
    focus_ = {int(i), int(std::ranges::find_if(controls, isIt) - controls.begin()), fieldOf};
  }
}

void Form::lateFrame() {
  // Taken out at once, so a remembered place is tried in one frame only. A newer selection takes
  // precedence over it.
  const Focus focus = std::exchange(focus_, {});
  if (focus.row < 0 || _spawnedDynamicRowRoots.empty() || engine::selection::last()) return;
  // If the number of rows has changed, it may be another field.
  if (focus.fieldOf > 0 && focus.fieldOf != int(_spawnedDynamicRowRoots.size())) return;
  // If the form has shrunk, the last row is used: place 5 in a form of 4 rows becomes 3.
  const auto place =
      std::min<std::size_t>(std::size_t(focus.row), _spawnedDynamicRowRoots.size() - 1);
  const Root& row = _spawnedDynamicRowRoots[place];
  if (!row) return;
  auto controls = row->getAllInChildren<engine::Control>();
  std::erase_if(controls, [](const auto& control) { return !control->isUsable(); });
  if (controls.empty()) return;
  const auto control = std::min<std::size_t>(std::size_t(focus.control), controls.size() - 1);
  engine::selection::set(&controls[control]->object());
  // Only a field that was being clicked goes into editing. One that was merely selected is
  // selected again.
  if (const auto field = controls[control]->get<engine::TextInput>(); field && focus.fieldOf > 0)
    field->edit();
}

// --- Closing ---

void Form::Btn_Close() {
  if (shakeInnerWindow()) return;           // otherwise, an open window could lose its preview
  const auto tryClose = _closeInterceptor;  // copied, because it may remove itself
  // The base class looks for inner windows once more, so a question window that tryClose opened as
  // an inner window also prevents closing.
  if (!tryClose || tryClose()) InEditor_UI_Window::Btn_Close();
}

void Form::CloseUnconditionally() {
  ClearCloseInterceptor();
  // Needed before the base call, which would otherwise shake an open inner window and leave this
  // one open.
  closeInnerWindows();
  InEditor_UI_Window::Btn_Close();
}

// --- Button next to the title ---

void Form::ConfigureSpecialButton(const Icon& icon, engine::Colour backgroundColor,
                                  const Action& onClick) {
  // The click is bound once, however often the button is configured; later calls only replace the
  // handler. While no button is assigned, the flag stays false, so one assigned later is still
  // bound.
  if (_btnSpecialAction && !std::exchange(_specialButtonClickBound, true)) {
    const auto& graphic = _btnSpecialAction->graphic;
    _specialButtonTargetGraphic =
        graphic ? engine::as<engine::Image>(graphic) : _btnSpecialAction->get<engine::Image>();
    _btnSpecialAction->onClick.add(this, &Form::pressSpecialButton);
  }
  _specialButtonHandler = onClick;
  if (!_btnSpecialAction) {
    // Clearing a button that does not exist is no mistake, so it gives no warning.
    if (onClick)
      engine::log::warning(
          "[DynamicForm] Special action button is not assigned on '" + object().name + "'.", this);
    return;
  }
  _btnSpecialAction->object().setActive(bool(onClick));
  if (!onClick) return;
  _btnSpecialAction->interactable(true);
  if (_imgSpecialActionIcon) {
    _imgSpecialActionIcon->picture = icon;
    _imgSpecialActionIcon->setEnabled(bool(icon));
  }
  if (_specialButtonTargetGraphic) _specialButtonTargetGraphic->colour = backgroundColor;
}

void Form::pressSpecialButton() {
  // Copied, because the handler may configure the button again and so replace the stored function
  // while it runs.
  const Action handler = _specialButtonHandler;
  if (!_suppressFormCallbacks && handler) handler();
}

// --- Combo boxes in other windows ---

Form::Texts Form::namesOf(const engine::EnumTable& table) {
  // Sorts a copy, leaving the table as it is. Names with equal values keep their order. If the
  // values run from 0 without gaps or repeats, a name's index equals its value.
  auto members = table.members;
  std::ranges::stable_sort(members, {}, &engine::EnumTable::Member::value);
  Texts names;
  for (const auto& member : members) names.push_back(member.name);
  return names;
}

void Form::PopulateStringSelector(const Ref<engine::ComboBox>& combobox,
                                  const InEditor_Choices& values, const std::string& fallback) {
  InEditor_UI_ScenarioActionComboboxParamRow::fill(combobox, values, fallback,
                                                   combobox ? combobox->value() : 0);
}

void Form::SetSelectorValueSilently(const Ref<engine::ComboBox>& combobox, int value) {
  // Without options, there is no index that could be selected.
  if (combobox && !combobox->options.empty()) combobox->setSilent(value);
}
