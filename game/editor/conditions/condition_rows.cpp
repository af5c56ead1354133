// InEditor_UI_ScenarioConditionWindow: rows for variables, time, triggers and objects.
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/editor/actions/edit_labels.h"
#include "game/editor/actions/pick.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/forms/form_numbers.h"
#include "game/maps/lists/dropdowns.h"

using Window = InEditor_UI_ScenarioConditionWindow;
using Data = QD_ConditionData;

void Window::BuildVariableCompareRows() {
  constexpr char noVariables[] = "<no variables>";
  // Fills empty fields only in a rebuild that follows a change. It comes before the rows, which
  // read those fields.
  if (choosesFirst_) TrySyncVariableCompareSelection();
  const auto normalise = [this] { EnsureVariableCompareConstantByType(); };
  // An id belongs to its scope, so the old one is dropped and the rebuild can pick the first
  // variable of the new scope.
  addEnumRow("Scope:", &Data::variableScope, Then::Rebuild,
             [data = _data] { data->variableId.clear(); });
  // A new variable may have another type, so the constant is adapted before the rebuild shows it.
  addChoiceRow("Variable:", variablesOf(_data->variableScope), &Data::variableId, noVariables,
               Then::Rebuild, normalise);
  addEnumRow("Compare:", &Data::compareType);
  addEnumRow("Compare source:", &Data::compareValueSource, Then::Rebuild, normalise);
  // Apart from a variable, the right side is a typed text, and the rows for the right variable are
  // left out.
  if (_data->compareValueSource != QD_CompareValueSources::Variable) {
    addTextRow(
        "Value:", [data = _data] { return data->compareValue; }, "value",
        [=, data = _data](const std::string& typed) {
          data->compareValue = typed;
          // Works on the text just stored. addTextRow then reads compareValue again, so the field
          // shows the result: "abc" for an Int becomes "0".
          normalise();
        });
    return;
  }
  // As on the left, the id can't outlive its scope.
  addEnumRow("Right scope:", &Data::rightVariableScope, Then::Rebuild,
             [data = _data] { data->rightVariableId.clear(); });
  addChoiceRow("Right variable:", comparableVariables(), &Data::rightVariableId, noVariables);
}

void Window::BuildElapsedTimeCompareRows() {
  addEnumRow("Compare:", &Data::compareType);
  // A positive floatParam wins, otherwise intParam counts, but never below 0. With 2.5 and 7 the
  // row shows 2.5, with 0 and 7 it shows 7, and with 0 and -1 it shows 0.
  const auto seconds = [data = _data] {
    const float value =
        data->floatParam > 0 ? data->floatParam : float(std::max(0, data->intParam));
    return engine::texts::plainNumber(double(value), "0.###");
  };
  addTextRow("Seconds since map start:", seconds, "5", [data = _data](const std::string& typed) {
    double value = 0;  // stays 0 if the text is invalid
    InEditor_DynamicFormNumberUtil::TryParse(typed, false, value);
    // Negative input is stored as 0, so "-3" gives 0.
    data->floatParam = std::max(0.f, float(value));
  });
  AddDynamicPreviewRow("Info:",
                       "Elapsed time uses scaled gameplay time (Wait/StartTimer). Pauses when "
                       "Time.timeScale is 0.");
}

void Window::BuildTriggerCompletedRows() {
  // The id is typed freely and stored as it is; it is not compared with the existing triggers
  // here.
  addTextRow(
      "Trigger id:", [data = _data] { return data->stringParam; }, "trigger_id",
      [data = _data](const std::string& typed) { data->stringParam = typed; });
  AddDynamicPreviewRow(
      "Info:", "True after the referenced trigger has completed at least once this map session.");
}

// --- Objects ---

void Window::BuildObjectStateCompareRows() {
  using Sources = QD_ScenarioObjectSelectionUiLabels;
  // The position in the list is translated to and from the source by the label utility, so the two
  // need not have the same numbers.
  AddDynamicComboboxRow("Object source:", Sources::SourceDropdownLabels(),
                        Sources::SourceToDropdownIndex(_data->objectStateCompareSource),
                        [this, data = _data](int index) {
                          const auto chosen = Sources::DropdownIndexToSource(index);
                          // Choosing the same source again changes nothing and so neither rebuilds
                          // the rows nor notifies the opener.
                          if (std::exchange(data->objectStateCompareSource, chosen) != chosen)
                            changed(Then::Rebuild);
                        });
  // The source decides between a variable that holds an object and an object placed on the map,
  // each with its own stored id.
  if (_data->objectStateCompareSource == QD_ObjectSelectionSource::Variable) {
    addEnumRow("Variable scope:", &Data::objectStateCompareVariableScope, Then::Rebuild,
               [data = _data] { data->objectStateCompareVariableId.clear(); });
    addChoiceRow("Object variable:",
                 variablesOf(_data->objectStateCompareVariableScope,
                             QD_ScenarioVariable::ValueTypes::Object),
                 &Data::objectStateCompareVariableId, "No object variables");
  } else {
    BuildMapObjectRow();
  }
  addEnumRow("State:", &Data::objectStateCompareKind);
  // True is listed first, so index 0 means true, the reverse of the usual conversion from bool to
  // int. Both directions have to keep this.
  AddDynamicComboboxRow("Is:", {"True", "False"}, _data->objectStateCompareExpectTrue ? 0 : 1,
                        [this, data = _data](int index) {
                          data->objectStateCompareExpectTrue = index == 0;
                          changed();
                        });
}

void Window::BuildMapObjectRow() {
  using Pick = InEditor_ScenarioObjectPickSession;
  // The list and the picking session share this mode, so that both accept the same objects.
  constexpr auto mode = QD_MapObjectDropdownMode::AllUniqueOnScene;
  const auto data = _data;
  const std::string& stored = data->objectStateCompareObjectId;
  addMapChoiceRow(
      "Object:", QD_ScenarioMapObjectDropdown::Build(mode, stored),
      "(no objects — use Make Unique / Use in Events in object properties)",
      &Data::objectStateCompareObjectId,
      [=, this] {
        // Picking can end after the window has moved on to another condition. The id therefore
        // goes to the condition the row was built for, which the callbacks keep in data.
        Pick::BeginPick(
            mode, [data](const std::string& id) { data->objectStateCompareObjectId = id; },
            [=, this] {
              // The rows show _data, so they are rebuilt only if that is still the condition
              // picked for.
              if (data == _data) changed(Then::Rebuild);
            });
      },
      [data] { Pick::TryPingUniqueId(data->objectStateCompareObjectId); });
}
