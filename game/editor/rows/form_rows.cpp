// InEditor_UI_DynamicEditorFormWindow: functions for adding each kind of row.
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/rows/button_row.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/param_row.h"
#include "game/editor/rows/switch_branch_row.h"
#include "game/editor/rows/text_rows.h"
#include "game/editor/rows/toggle_rows.h"
#include "game/editor/rows/value_rows.h"
#include "game/foundation/players_language.h"

using engine::Ref;
using Form = InEditor_UI_DynamicEditorFormWindow;
using TextRow = InEditor_UI_ScenarioActionParamRow;
using ComboRow = InEditor_UI_ScenarioActionComboboxParamRow;
using ButtonRow = InEditor_UI_DynamicFormButtonRow;
using ToggleRow = InEditor_UI_DynamicFormToggleRow;
using ToggleGroupRow = InEditor_UI_DynamicFormToggleGroupRow;
using ColourRow = InEditor_UI_DynamicFormColorRow;
using NumberRow = InEditor_UI_DynamicFormNumberRow;
using TextAreaRow = InEditor_UI_DynamicFormTextAreaRow;
using HeaderRow = InEditor_UI_DynamicFormSectionHeaderRow;
using InfoRow = InEditor_UI_DynamicFormInfoBoxRow;
using SpacerRow = InEditor_UI_DynamicFormSpacerRow;
using SeparatorRow = InEditor_UI_DynamicFormSeparatorRow;
using SummaryRow = InEditor_UI_DynamicFormSummaryButtonRow;
using SwitchRow = InEditor_UI_DynamicSwitchBranchRow;

std::function<bool()> Form::suppressionTest() const {
  return [this] { return _suppressFormCallbacks; };
}

// --- Texts ---

Ref<TextRow> Form::AddDynamicInputRow(const std::string& label, const std::string& value,
                                      const std::string& placeholder, const TextAction& onEndEdit) {
  return SpawnDynamicRow<TextRow>(_paramRowPrefab, "_paramRowPrefab", [&](TextRow& row) {
    row.Setup(label, value, placeholder);
    if (onEndEdit) row.BindEndEdit(onEndEdit, suppressionTest());
  });
}

Ref<TextRow> Form::AddDynamicEditableTextRow(
    const std::string& label, const std::string& value, const std::string& placeholder,
    const Action& onCopy, const std::function<bool(const std::string&)>& tryAcceptEdit,
    const InEditor_EditableTextFieldIcons& icons) {
  return SpawnDynamicRow<TextRow>(_paramRowPrefab, "_paramRowPrefab", [&](TextRow& row) {
    row.Setup(label, value, placeholder);
    const auto accept = [this, tryAcceptEdit](const std::string& text) {
      return !_suppressFormCallbacks && tryAcceptEdit(text);
    };
    row.ConfigureEditableTextField(
        value, wrapped(onCopy),
        tryAcceptEdit ? TextRow::AcceptEditPredicate(accept) : TextRow::AcceptEditPredicate(),
        icons);
  });
}

Ref<TextRow> Form::AddDynamicPreviewRow(const std::string& label, const std::string& text) {
  return SpawnDynamicRow<TextRow>(_paramRowPrefab, "_paramRowPrefab", [&](TextRow& row) {
    row.Setup(label, inPlayersLanguage(text), "");
    row.SetInputEditable(false);
    engine::Label& shown = *row.Input()->label;  // cannot be scrolled
    shown.wrap = true;
    shown.overflow = engine::Label::Overflow::Shrink;
  });
}

Ref<TextAreaRow> Form::AddDynamicTextAreaRow(const std::string& label, const std::string& value,
                                             const std::string& placeholder,
                                             const TextAction& onEndEdit, int minLines) {
  return SpawnDynamicRow<TextAreaRow>(_textAreaRowPrefab, "_textAreaRowPrefab",
                                      [&](TextAreaRow& row) {
                                        row.Setup(label, value, placeholder, minLines);
                                        row.BindEndEdit(onEndEdit, suppressionTest());
                                      });
}

// --- Values ---

Ref<ComboRow> Form::AddDynamicComboboxRow(const std::string& label, const InEditor_Choices& options,
                                          int selectedIndex,
                                          const std::function<void(int)>& onSelected,
                                          bool showScenePickButton, bool showScenePingButton,
                                          const Action& onScenePick, const Action& onScenePing,
                                          const Icon& pickButtonIcon, const Icon& pingButtonIcon) {
  const Ref<ComboRow> row = SpawnDynamicRow<ComboRow>(_comboboxRowPrefab, "_comboboxRowPrefab");
  if (!row) return {};
  const bool before = std::exchange(_suppressFormCallbacks, true);
  row->Setup(label, options, selectedIndex);
  row->Bind(onSelected, suppressionTest());
  row->ConfigureSceneObjectButtons(showScenePickButton, showScenePingButton, onScenePick,
                                   onScenePing, pickButtonIcon, pingButtonIcon);
  _suppressFormCallbacks = before;
  return row;
}

Ref<NumberRow> Form::AddDynamicNumberRow(const std::string& label, double value,
                                         const InEditor_DynamicFormNumberSpec& spec,
                                         const std::function<void(double)>& onValueChanged) {
  return SpawnDynamicRow<NumberRow>(_numberRowPrefab, "_numberRowPrefab", [&](NumberRow& row) {
    row.Setup(label, value, spec);
    row.BindValueChanged(onValueChanged, suppressionTest());
  });
}

Ref<NumberRow> Form::AddDynamicIntRow(const std::string& label, int value, int min, int max,
                                      const std::function<void(int)>& onValueChanged,
                                      const std::string& suffix) {
  return AddDynamicNumberRow(label, value,
                             InEditor_DynamicFormNumberSpec::Integer(min, max, suffix),
                             [onValueChanged](double typed) {
                               if (onValueChanged)
                                 onValueChanged(InEditor_DynamicFormNumberUtil::toInt(typed));
                             });
}

Ref<ToggleRow> Form::AddDynamicToggleRow(const std::string& label, bool isOn,
                                         const std::function<void(bool)>& onChanged) {
  return SpawnDynamicRow<ToggleRow>(_toggleRowPrefab, "_toggleRowPrefab", [&](ToggleRow& row) {
    row.Setup(label, isOn, wrapped(onChanged));
  });
}

Ref<ToggleGroupRow> Form::AddDynamicToggleGroupRow(
    const std::vector<InEditor_DynamicFormToggleGroupItem>& items) {
  return SpawnDynamicRow<ToggleGroupRow>(
      _toggleGroupRowPrefab, "_toggleGroupRowPrefab",
      [&](ToggleGroupRow& row) { row.Setup(items, suppressionTest()); });
}

Ref<ColourRow> Form::AddDynamicColorRow(const std::string& label, engine::Colour color,
                                        const Action& onClick) {
  return SpawnDynamicRow<ColourRow>(_colorRowPrefab, "_colorRowPrefab", [&](ColourRow& row) {
    row.Setup(label, color, wrapped(onClick));
  });
}

// --- Buttons ---

Ref<ButtonRow> Form::AddDynamicButtonRow(const std::string& buttonText, const Action& onClick) {
  return AddDynamicButtonRow({ButtonSpec::Create(buttonText, onClick)});
}

Ref<ButtonRow> Form::AddDynamicButtonRow(const std::vector<ButtonSpec>& buttons) {
  std::vector<ButtonSpec> heard = buttons;
  for (ButtonSpec& spec : heard)
    if (spec.visible) spec.onClick = wrapped(spec.onClick);
  return SpawnDynamicRow<ButtonRow>(_buttonRowPrefab, "_buttonRowPrefab",
                                    [&](ButtonRow& row) { row.Setup(heard); });
}

void Form::AddDynamicButtonGroupRow(const std::vector<ButtonSpec>& buttons) {
  constexpr std::size_t most = ButtonRow::MaxButtons;
  for (std::size_t i = 0; i < buttons.size(); i += most) {
    const auto first = buttons.begin() + std::ptrdiff_t(i);
    const auto count = std::min(most, buttons.size() - i);
    AddDynamicButtonRow(std::vector<ButtonSpec>(first, first + std::ptrdiff_t(count)));
  }
}

Ref<ButtonRow> Form::AddDynamicDestructiveButtonRow(const std::string& buttonText,
                                                    const Action& onClick) {
  return AddDynamicButtonRow({ButtonSpec::Create(
      buttonText, onClick, engine::Colour{0.78f, 0.22f, 0.22f, 1}, engine::Colour{1, 1, 1, 1})});
}

Ref<SummaryRow> Form::AddDynamicSummaryButtonRow(const std::string& title,
                                                 const std::string& summary,
                                                 const std::string& buttonText,
                                                 const Action& onClick, bool buttonInteractable) {
  return SpawnDynamicRow<SummaryRow>(
      _summaryButtonRowPrefab, "_summaryButtonRowPrefab", [&](SummaryRow& row) {
        row.Setup(title, summary, buttonText, onClick ? wrapped(onClick) : Action(),
                  buttonInteractable);
      });
}

// --- Structure ---

Ref<HeaderRow> Form::AddDynamicSectionHeaderRow(const std::string& title) {
  return SpawnDynamicRow<HeaderRow>(_sectionHeaderRowPrefab, "_sectionHeaderRowPrefab",
                                    [&](HeaderRow& row) { row.Setup(title); });
}

Ref<InfoRow> Form::AddDynamicInfoBoxRow(const std::string& message,
                                        InEditor_DynamicFormInfoBoxType type) {
  return SpawnDynamicRow<InfoRow>(_infoBoxRowPrefab, "_infoBoxRowPrefab",
                                  [&](InfoRow& row) { row.Setup(message, type); });
}

Ref<SpacerRow> Form::AddDynamicSpacerRow(float height) {
  return SpawnDynamicRow<SpacerRow>(_spacerRowPrefab, "_spacerRowPrefab",
                                    [&](SpacerRow& row) { row.Setup(height); });
}

Ref<SeparatorRow> Form::AddDynamicSeparatorRow(float height) {
  return SpawnDynamicRow<SeparatorRow>(_separatorRowPrefab, "_separatorRowPrefab",
                                       [&](SeparatorRow& row) { row.Setup(height); });
}

// --- Branches of a "Switch" ---

Ref<SwitchRow> Form::AddDynamicSwitchBranchCaseRow(const InEditor_DynamicSwitchBranchCase& branch) {
  if (!_switchBranchRowPrefab) return {};
  InEditor_DynamicSwitchBranchCase heard = branch;
  heard.onValueCommitted = wrapped(branch.onValueCommitted);
  heard.onDropdownChanged = wrapped(branch.onDropdownChanged);
  for (Action* action : {&heard.onOpen, &heard.onMoveUp, &heard.onMoveDown, &heard.onDelete})
    if (*action) *action = wrapped(*action);
  const bool before = std::exchange(_suppressFormCallbacks, true);
  const auto row = SpawnDynamicRow<SwitchRow>(
      _switchBranchRowPrefab, "_switchBranchRowPrefab",
      [&](SwitchRow& made) { made.SetupCase(heard, suppressionTest()); });
  _suppressFormCallbacks = before;
  return row;
}

Ref<SwitchRow> Form::AddDynamicSwitchBranchDefaultRow(const std::string& title,
                                                      const std::string& actionCountText,
                                                      const Action& onOpen) {
  if (!_switchBranchRowPrefab) return {};
  const bool before = std::exchange(_suppressFormCallbacks, true);
  const auto row = SpawnDynamicRow<SwitchRow>(
      _switchBranchRowPrefab, "_switchBranchRowPrefab", [&](SwitchRow& made) {
        made.SetupDefault(title, actionCountText, onOpen ? wrapped(onOpen) : Action(),
                          suppressionTest());
      });
  _suppressFormCallbacks = before;
  return row;
}

// --- Gallery of all rows ---

void Form::PopulateDynamicFormRowGallery(const std::string& headerOverride) {
  using Box = InEditor_DynamicFormInfoBoxType;
  ClearDynamicRows();
  ClearSpecialButton();
  _suppressFormCallbacks = true;
  AddDynamicSectionHeaderRow("Section A");
  AddDynamicInfoBoxRow("Info: assign row prefabs via menu Quarrydeep/UI.", Box::Info);
  AddDynamicInfoBoxRow("Warning example.", Box::Warning);
  AddDynamicInfoBoxRow("Error example.", Box::Error);
  AddDynamicInfoBoxRow("Success example.", Box::Success);
  AddDynamicSeparatorRow(12);
  AddDynamicInputRow("Name", "hero", "id", {});
  AddDynamicTextAreaRow("Notes", "line1\nline2", "…", {}, 4);
  AddDynamicNumberRow("Amount", 3.5, InEditor_DynamicFormNumberSpec::FloatOptionalRange(" gold"),
                      {});
  AddDynamicIntRow("Count", 2, 0, 10, {});
  AddDynamicComboboxRow("Type", {"A", "B"}, 0, {});
  AddDynamicToggleRow("Enabled", true, {});
  AddDynamicToggleGroupRow({{"Flag 1", true, {}}, {"Flag 2", false, {}}});
  AddDynamicColorRow("Tint", {0, 1, 1, 1}, {});
  AddDynamicSummaryButtonRow("Conditions", "3 active", "Edit", {}, true);
  AddDynamicButtonRow("Apply", Action());
  AddDynamicSpacerRow(8);
  _suppressFormCallbacks = false;
  Show(headerOverride);
}
