#include "game/editor/conditions/variable_form.h"

#include <algorithm>
#include <limits>

#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/storage/texts.h"
#include "game/foundation/lists.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/zone_variables.h"

using Ui = QD_ScenarioVariableFormUi;
using Labels = VariableScenarioUiLabels;
using Form = InEditor_UI_DynamicEditorFormWindow;
using Numbers = QD_ScenarioNumberParse;
using Types = QD_ScenarioVariable::ValueTypes;
using Zones = QD_ScenarioCustomZoneVariableUtility;

namespace {

// Indexed by type.
constexpr struct {
  const char *shortName, *placeholder;
} types[] = {{"Int", "0"},
             {"Float", "0.0"},
             {"Bool", "true / false"},
             {"String", "text"},
             {"Creature", "creature_id"},
             {"Custom Zone", "zone_id"},
             {"Object", "object_unique_id"}};

bool isKnown(Types type) { return int(type) >= 0 && int(type) < int(std::size(types)); }

void setDefault(const Ui::Variable& data, const Ui::Options& options, const std::string& value) {
  data->defaultValue = value;
  if (options.onDataMutated) options.onDataMutated();
}

void copyId(const Ui::Variable& data, const Ui::Options& options) {
  if (data->id.empty()) return;
  engine::window::clipboard(data->id);
  if (options.onIdCopied) options.onIdCopied();
}

void addIdRow(Form& form, const Ui::Variable& data, const Ui::Options& options) {
  constexpr char label[] = "ID:", example[] = "my_counter";
  const bool isLocked = options.lockVariableIdAndTypeForEventContext;
  const auto copy = [=] { copyId(data, options); };
  if (options.isNewVariable)
    form.AddDynamicInputRow(label, data->id, example,
                            [data](const std::string& typed) { data->id = typed; });
  else if (isLocked)
    form.AddDynamicEditableTextRow(label, data->id, "", copy, {}, options.editableIdIcons);
  else if (options.tryRenameExistingId)
    form.AddDynamicEditableTextRow(label, data->id, example, copy, options.tryRenameExistingId,
                                   options.editableIdIcons);
  else
    form.AddDynamicPreviewRow(label, data->id);
}

void build(Form& form, const Ui::Variable& data, const Ui::Options& options);

void addTypeRow(Form& form, const Ui::Variable& data, const Ui::Options& options) {
  if (options.lockVariableIdAndTypeForEventContext) {
    form.AddDynamicPreviewRow("Type:", Labels::GetValueTypeShortName(data->valueType));
    return;
  }
  form.AddDynamicComboboxRow("Type:", Labels::GetValueTypeDropdownLabels(), int(data->valueType),
                             [=, &form](int index) {
                               if (Types(index) == data->valueType) return;
                               data->valueType = Types(index);
                               Ui::CoerceDefaultValueForType(*data);
                               build(form, data, options);
                               if (options.onDataMutated) options.onDataMutated();
                             });
}

void setDeleteButton(Form& form, const Ui::Options& options) {
  const bool canDelete = !options.isNewVariable && options.onDeleteExisting &&
                         !options.lockVariableIdAndTypeForEventContext;
  if (canDelete)
    form.ConfigureSpecialButton(options.specialButtonIcons.delete_, {1, 0.052f, 0.052f, 1},
                                options.onDeleteExisting);
  else
    form.ClearSpecialButton();
}

// Called with copies of `data` and `options`, because rebuilding destroys the row whose callback
// has called this, together with its captures.
void build(Form& form, const Ui::Variable& data, const Ui::Options& options) {
  if (!form.FormRowsRoot()) return;
  form.SuppressFormCallbacks(true);
  form.ClearDynamicRows();
  if (options.lockVariableIdAndTypeForEventContext)
    form.AddDynamicInfoBoxRow("Event context variable: ID and type are fixed for this event.");
  form.AddDynamicSectionHeaderRow("Variable");
  addIdRow(form, data, options);
  addTypeRow(form, data, options);
  // Creature variables start empty, and context variables get their values from the event.
  if (data->valueType != Types::Creature && !options.lockVariableIdAndTypeForEventContext) {
    form.AddDynamicSeparatorRow(12);
    form.AddDynamicSectionHeaderRow("Default value");
    Ui::AddDefaultValueEditorRow(form, data, options);
  }
  if (options.isNewVariable && options.tryFinishCreateNew)
    form.AddDynamicButtonRow("Add variable", [&form, finish = options.tryFinishCreateNew] {
      if (finish()) form.CloseUnconditionally();
    });
  form.SuppressFormCallbacks(false);
  setDeleteButton(form, options);
}

}  // namespace

void Ui::ShowEditor(const Window& form, const Variable& data, const Options& options) {
  if (!form || !data) return;
  if (!form->FormRowsRoot())
    engine::log::warning("[ScenarioVariableForm] Assign Form Rows Root on the window.", form.get());
  build(*form, data, options);
  form->Show(options.windowTitle);
}

// --- Default value ---

void Ui::AddDefaultValueEditorRow(Form& form, const Variable& data, const Options& options) {
  constexpr char label[] = "Value:";
  const std::string& text = data->defaultValue;
  const auto set = [=](const std::string& value) { setDefault(data, options, value); };
  switch (data->valueType) {
    case Types::Int: {
      using Limits = std::numeric_limits<int>;
      int value = 0;
      Numbers::TryParseIntConstant(text, value);
      form.AddDynamicIntRow(label, value, Limits::min(), Limits::max(),
                            [set](int typed) { set(std::to_string(typed)); });
      break;
    }
    case Types::Float: {
      float value = 0;
      Numbers::TryParseFloatConstant(text, value);
      form.AddDynamicNumberRow(
          label, double(value), InEditor_DynamicFormNumberSpec::FloatOptionalRange(),
          [set](double typed) { set(engine::texts::plainNumber(typed, "0.####")); });
      break;
    }
    case Types::Bool: {
      bool value = false;
      Numbers::tryParseBool(text, value);
      form.AddDynamicToggleRow(label, value, [set](bool on) { set(on ? "true" : "false"); });
      break;
    }
    case Types::String:
      form.AddDynamicTextAreaRow(label, text, Labels::GetDefaultPlaceholder(data->valueType), set,
                                 2);
      break;
    case Types::CustomZone:
      AddCustomZoneDefaultValueRow(form, data, options);
      break;
    default:
      form.AddDynamicInputRow(label, text, Labels::GetDefaultPlaceholder(data->valueType), set);
  }
}

void Ui::AddCustomZoneDefaultValueRow(Form& form, const Variable& data, const Options& options) {
  const auto set = [=](const std::string& value) { setDefault(data, options, value); };
  const Zones::Ids zones = Zones::NormalizeSpawnZonePickerIds(
      options.getSpawnZoneIds ? options.getSpawnZoneIds() : Zones::Ids());
  if (!Zones::HasRealSpawnZones(zones)) {
    form.AddDynamicInputRow("Value:", data->defaultValue,
                            Labels::GetDefaultPlaceholder(Types::CustomZone), set);
    return;
  }
  // If the variable has no zone, or a missing one, the list must not show the first zone.
  Zones::Ids ids = zones;
  if (!contains(ids, data->defaultValue)) ids.insert(ids.begin(), data->defaultValue);
  Zones::Ids labels = ids;
  if (ids.front().empty()) labels.front() = "(none)";
  const auto selected = std::ranges::find(ids, data->defaultValue) - ids.begin();
  form.AddDynamicComboboxRow("Zone:", InEditor_Choices::names(labels, "(none)"), int(selected),
                             [=](int index) { set(ids[std::size_t(index)]); });
}

void Ui::CoerceDefaultValueForType(QD_ScenarioVariable& data) {
  std::string& text = data.defaultValue;
  int whole = 0;
  float number = 0;
  switch (data.valueType) {
    case Types::Int:
      if (!Numbers::TryParseIntConstant(text, whole)) text = "0";
      break;
    case Types::Float:
      if (!Numbers::TryParseFloatConstant(text, number)) text = "0";
      break;
    case Types::Bool:
      text = "false";
      break;
    default:
      text.clear();
  }
}

// --- Labels ---

std::string Labels::GetValueTypeShortName(ValueTypes type) {
  return isKnown(type) ? types[int(type)].shortName : engine::enumName(type);
}

std::vector<std::string> Labels::GetValueTypeDropdownLabels() {
  std::vector<std::string> labels;
  for (const auto& type : types) labels.push_back(type.shortName);
  return labels;
}

std::string Labels::GetDefaultPlaceholder(ValueTypes type) {
  return isKnown(type) ? types[int(type)].placeholder : types[0].placeholder;
}

std::string Labels::BuildVariableListSummary(const QD_ScenarioVariable* variable) {
  if (!variable) return {};
  constexpr std::size_t most = 48, kept = 45;
  const std::u32string characters = engine::texts::characters(variable->defaultValue);
  const std::string value = characters.size() <= most
                                ? variable->defaultValue
                                : engine::texts::fromCharacters(characters.substr(0, kept)) + "…";
  const std::string mark =
      variable->editorIsScenarioEventContextVar ? "<color=#9CCFFF>[Context]</color> " : "";
  return mark + "[<color=orange>" + GetValueTypeShortName(variable->valueType) + "</color>] '" +
         variable->id + "': <color=yellow>" + value + "</color>";
}
