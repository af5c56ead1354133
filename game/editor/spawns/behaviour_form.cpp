/*
 * Builds the form for editing one spawn behaviour and writes the author's choices straight into
 * the shared data. ShowEditor creates the rows through a Builder, which picks the rows for the
 * behaviour's type. Choices that decide which rows exist, such as type, target mode, parameter or
 * value source, rebuild the whole form and then call onChanged. Other choices update the data and,
 * for parameters, the preview row in place. The rows of a parameter share one ParameterRows
 * object, through which a callback can reach its neighbours.
 */
#include "game/editor/spawns/behaviour_form.h"

#include <algorithm>
#include <limits>

#include <fmt/format.h>

#include "engine/core/colour32.h"
#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/colour_dialog.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/param_row.h"
#include "game/editor/spawns/behaviour_labels.h"
#include "game/foundation/constants.h"
#include "game/foundation/players_language.h"
#include "game/scenario/runtime/runtime.h"

using Ui = QD_ScenarioSpawnBehaviorFormUi;
using Labels = SpawnBehaviorUiLabels;
using Action = Ui::Action;
using Ids = Ui::Ids;
using Modes = QD_SpawnBehaviorCharacterTargetModes;
using Numbers = InEditor_DynamicFormNumberUtil;
using Operation = QD_VariableOperationTypes;
using Parameters = QD_SpawnBehaviorParameters;
using Sources = QD_CompareValueSources;
using Types = QD_SpawnBehaviorTypes;
using engine::Colour;
using engine::Ref;

namespace {

// Shown when there is nothing to choose. The callbacks compare the chosen text with these labels
// and store an empty id instead, so a label must not be used as a real id.
constexpr const char* noZones = "No zones";
constexpr const char* noVariables = "No numeric variables";

void call(const Action& action) {
  if (action) action();
}

// Returns -1 if not found.
template <class List, class Value>
int placeIn(const List& list, const Value& value) {
  const auto found = std::ranges::find(list, value);
  return found == list.end() ? -1 : int(found - list.begin());
}

// Adds the stored value, even if it is empty or no longer on the map.
Ids offered(Ids ids, const std::string& stored, const char* noneLabel) {
  // The result is never empty, so position 0 can be selected in any case. With the ids A and B, a
  // stored C gives C, A, B, and an empty stored id gives an empty entry before A and B.
  if (ids.empty() && stored.empty()) return {noneLabel};
  if (placeIn(ids, stored) < 0) ids.insert(ids.begin(), stored);
  return ids;
}

void chooseFirst(std::string& id, const Ids& ids) {
  // Fills only an empty id. One that is no longer in the list is kept, so that the author can see
  // it.
  if (id.empty() && !ids.empty()) id = ids[0];
}

// Returns false if the value is the same as before.
template <class Enum>
bool choose(Enum& member, int index, std::size_t amount) {
  // The list position becomes the enum value, so the values must run from 0 without gaps, in the
  // order of the list. With an amount of 3, index -1 gives 0 and 7 gives 2. The amount must be at
  // least 1, or the clamp would have no valid range.
  const auto chosen = Enum(std::clamp(index, 0, int(amount) - 1));
  if (chosen == member) return false;
  member = chosen;
  return true;
}

const Ids& sourceNames() {
  // Created on the first call and then kept, because the callbacks ask for its size again at each
  // choice.
  static const Ids names = InEditor_UI_DynamicEditorFormWindow::GetEnumNames<Sources>();
  return names;
}

const Ids& scopeNames() {
  static const Ids names = InEditor_UI_DynamicEditorFormWindow::GetEnumNames<QD_VariableScopes>();
  return names;
}

std::string codeOf(const Colour& colour) {
  // Red, green, blue, then opacity, with two digits each: opaque red becomes #FF0000FF.
  const engine::Colour32 c = engine::toColour32(colour);
  return fmt::format("#{:02X}{:02X}{:02X}{:02X}", c.r, c.g, c.b, c.a);
}

}  // namespace

void Ui::ShowEditor(const Form& form, const Behaviour& data, const GetZones& getSpawnZoneIds,
                    const GetVariables& getNumericVariablesByScope, const Action& onChanged,
                    const Action& onDelete, const std::string& windowTitle) {
  if (!form || !data) return;
  // Only a warning: build then adds no rows, but the window is still shown.
  if (!form->FormRowsRoot())
    engine::log::warning("[SpawnBehaviorForm] Назначьте Form Rows Root на окне.");

  // Creates the rows. These keep a copy of the builder for rebuilding, so that nothing owns itself.
  struct Builder {
    Form form;
    Behaviour data;
    GetZones getZones;
    GetVariables getVariables;
    Action onChanged, onDelete;

    // To be called after changes that may need further choices.
    Action rebuild() const {
      // The copy refers to the same form and data, so changes made through it reach the behaviour
      // being edited.
      return [copy = *this] {
        copy.chooseMissing();
        copy.build();
      };
    }
    // Called when rebuilding but not for the first build, so merely opening the form doesn't
    // choose a zone or variable for the author.
    void chooseMissing() const {
      if (data->type == Types::MoveToZone && getZones) chooseFirst(data->zoneId, getZones());
      if (data->type != Types::ModifyParameter) return;
      Colour colour;
      // If the constant can't be read as a colour, TryResolveColorForUi sets white, so #FFFFFFFF
      // is stored.
      if (data->parameter == Parameters::Color &&
          !TryResolveColorForUi(data->parameterConstantValue, colour))
        data->parameterConstantValue = codeOf(colour);  // from another parameter
      if (data->parameterValueSource == Sources::Variable && getVariables)
        chooseFirst(data->parameterVariableId, getVariables(data->parameterVariableScope));
    }
    void build() const {
      if (!form || !form->FormRowsRoot()) return;
      // Covers removing and filling the rows, so that setting their initial values isn't taken for
      // edits.
      form->SuppressFormCallbacks(true);
      form->ClearDynamicRows();
      // The type is used as the list position, so the labels must be in the order of the enum.
      form->AddDynamicComboboxRow(
          "Type:", Labels::GetDropdownValues(), int(data->type), [*this](int index) {
            // Choosing the current type again returns here, which spares a rebuild and a false
            // change report.
            if (!choose(data->type, index, Labels::GetDropdownValues().size())) return;
            // Rebuilds first, so that missing choices are already filled in when onChanged runs.
            rebuild()();
            call(onChanged);
          });
      buildRowsOfType();
      form->AddDynamicDestructiveButtonRow("Delete behavior", onDelete);
      form->SuppressFormCallbacks(false);
    }
    void buildRowsOfType() const {
      switch (data->type) {
        case Types::MoveToZone:
          return BuildMoveToZoneRows(form, data, getZones, onChanged);
        case Types::MoveToCharacter:
          return BuildFollowPlayerSelectionRows(form, data, "Target mode:", onChanged, rebuild());
        case Types::SetAsFollower:
          return BuildFollowPlayerSelectionRows(form, data, "Follow player:", onChanged, rebuild());
        case Types::ModifyParameter:
          return BuildModifyParameterRows(form, data, getVariables, onChanged, rebuild());
      }
    }
  };
  // Can be a temporary object, because the callbacks hold their own copies of it.
  Builder{form, data, getSpawnZoneIds, getNumericVariablesByScope, onChanged, onDelete}.build();
  form->Show(windowTitle);
}

// --- Destinations ---

void Ui::BuildMoveToZoneRows(const Form& form, const Behaviour& data,
                             const GetZones& getSpawnZoneIds, const Action& onChanged) {
  // The callback keeps a copy of this list, so an index refers to the zones that were offered,
  // even if the map has changed since.
  const Ids zones = offered(getSpawnZoneIds ? getSpawnZoneIds() : Ids(), data->zoneId, noZones);
  form->AddDynamicComboboxRow("Zone:", InEditor_Choices::names(zones, noZones),
                              std::max(placeIn(zones, data->zoneId), 0), [=](int index) {
                                if (index >= 0 && index < int(zones.size())) {
                                  const std::string& zone = zones[std::size_t(index)];
                                  // Turns the label for an empty list back into an empty id.
                                  data->zoneId = zone == noZones ? "" : zone;
                                }
                                call(onChanged);
                              });
  const float least = Labels::leastArriveDistance;
  form->AddDynamicNumberRow("Arrive distance:", data->arriveDistance,
                            {.hasMin = true, .min = least}, [=](double distance) {
                              data->arriveDistance = float(distance);
                              call(onChanged);
                            });
  form->AddDynamicToggleRow("Ignore aggro:", data->ignoreAggro, [=](bool on) {
    data->ignoreAggro = on;
    call(onChanged);
  });
}

void Ui::BuildFollowPlayerSelectionRows(const Form& form, const Behaviour& data,
                                        const std::string& modeLabel, const Action& onChanged,
                                        const Action& rebuild) {
  const Ids& modes = Labels::GetCharacterTargetModeLabels();
  form->AddDynamicComboboxRow(modeLabel, modes, int(data->characterTargetMode), [=](int index) {
    if (!choose(data->characterTargetMode, index, modes.size())) return;
    // The row for the player index exists in one mode only, so a change of mode needs new rows.
    call(rebuild);
    call(onChanged);
  });
  if (data->characterTargetMode != Modes::PlayerCharacterByIndex) return;
  // The index starts at 0 and has no upper limit here, as the form doesn't know the number of
  // players.
  form->AddDynamicIntRow("Player index:", data->characterTargetPlayerIndex, 0,
                         std::numeric_limits<int>::max(), [=](int typed) {
                           data->characterTargetPlayerIndex = typed;
                           call(onChanged);
                         });
}

// --- Parameters ---

bool Ui::IsNumericModifyParameter(Parameters parameter) {
  // Decides which operations are offered and whether a variable can be the source. A new parameter
  // counts as numeric unless it is excluded here.
  return parameter != Parameters::Color && parameter != Parameters::Faction;
}

std::string Ui::GetParameterPlaceholder(Parameters parameter, Operation operation) {
  // Colour and faction are checked first, so the operation matters only for numbers. Level gives
  // "1.5" with Multiply, but "1" with Set.
  if (parameter == Parameters::Color) return "#RRGGBB or R,G,B,A";
  if (parameter == Parameters::Faction) return "Faction index";
  if (operation == Operation::Multiply || operation == Operation::Divide) return "1.5";
  return parameter == Parameters::Level ? "1" : "0";
}

namespace {

// The rows for a parameter, so that callbacks can update other rows.
struct ParameterRows {
  Ui::Form form;
  Ui::Behaviour data;
  Ui::GetVariables getVariables;
  Action onChanged, rebuild;
  // These references stay empty unless the matching row is added, so callbacks must check them.
  // For example, value exists only for a typed constant.
  Ref<InEditor_UI_ScenarioActionComboboxParamRow> rightVariable;
  Ref<InEditor_UI_ScenarioActionParamRow> value, preview;

  void changed() const {
    // The preview is refreshed before the caller is told, and silently, so that it isn't taken for
    // an edit. It is the last row added and doesn't exist while the others are being built.
    if (preview && preview->Input())
      preview->Input()->setSilent(Labels::BuildModifyParameterPreview(data));
    call(onChanged);
  }
};
using Rows = std::shared_ptr<ParameterRows>;

void addOperation(const Rows& rows, bool isNumeric) {
  const auto operations = Labels::GetParameterOperationValues(isNumeric);
  // After a change of parameter, the stored operation may not be on offer any more. The first one
  // then replaces it, so the list must not be empty.
  if (placeIn(operations, rows->data->parameterOperation) < 0)
    rows->data->parameterOperation = operations[0];
  rows->form->AddDynamicComboboxRow(
      "Operation:", Labels::GetParameterOperationLabels(isNumeric),
      placeIn(operations, rows->data->parameterOperation), [rows, operations](int index) {
        // The list may hold only some of the operations, so the index is looked up in it and not
        // converted to the enum.
        if (index < 0 || index >= int(operations.size())) return;
        Operation& operation = rows->data->parameterOperation;
        if (operation == operations[std::size_t(index)]) return;
        operation = operations[std::size_t(index)];
        // The hint depends on the operation. Changing it in place avoids a rebuild, which would
        // replace all rows.
        if (rows->value && rows->value->Input() && rows->value->Input()->placeholder)
          rows->value->Input()->placeholder->text(
              inPlayersLanguage(Ui::GetParameterPlaceholder(rows->data->parameter, operation)));
        rows->changed();
      });
}

void addSource(const Rows& rows) {
  rows->form->AddDynamicComboboxRow(
      "Right Source:", sourceNames(), int(rows->data->parameterValueSource), [rows](int index) {
        if (!choose(rows->data->parameterValueSource, index, sourceNames().size())) return;
        // The source decides whether rows for a variable or for a constant follow, so the form is
        // rebuilt.
        call(rows->rebuild);
        call(rows->onChanged);
      });
}

Ids variablesInScope(const ParameterRows& rows) {
  // Only what the scope really contains. variablesOf adds the stored id or a label for display, so
  // it can't tell whether the id belongs to the scope.
  return rows.getVariables ? rows.getVariables(rows.data->parameterVariableScope) : Ids();
}

Ids variablesOf(const ParameterRows& rows) {
  return offered(variablesInScope(rows), rows.data->parameterVariableId, noVariables);
}

void showVariables(const ParameterRows& rows) {
  const Ids ids = variablesOf(rows);
  if (!rows.rightVariable) return;
  // The earlier state is restored when this function ends, instead of always switching callbacks
  // on, because the caller may have suppressed them already.
  const bool before = rows.form->SuppressFormCallbacks();
  const engine::OnExit restore([&] { rows.form->SuppressFormCallbacks(before); });
  rows.form->SuppressFormCallbacks(true);
  // Refills the existing row, so the form needs no rebuild when just the scope changes.
  rows.rightVariable->Setup("Right Variable:", InEditor_Choices::names(ids, noVariables),
                            std::max(placeIn(ids, rows.data->parameterVariableId), 0));
}

void addVariable(const Rows& rows) {
  rows->form->AddDynamicComboboxRow(
      "Right Scope:", scopeNames(), int(rows->data->parameterVariableScope), [rows](int index) {
        if (!choose(rows->data->parameterVariableScope, index, scopeNames().size())) return;
        std::string& id = rows->data->parameterVariableId;
        const Ids ids = variablesInScope(*rows);
        // An id that also exists in the new scope is kept. Otherwise the first one is taken:
        // "score" becomes "hp" if the scope has "hp" and "gold", or empty if it has nothing. This
        // must happen before showVariables, which would otherwise add the old id to the new list.
        if (placeIn(ids, id) < 0) id = ids.empty() ? "" : ids[0];
        showVariables(*rows);
        rows->changed();
      });
  const Ids ids = variablesOf(*rows);
  rows->rightVariable = rows->form->AddDynamicComboboxRow(
      "Right Variable:", InEditor_Choices::names(ids, noVariables),
      std::max(placeIn(ids, rows->data->parameterVariableId), 0), [rows](int index) {
        const Ids now = variablesOf(*rows);
        if (index < 0 || index >= int(now.size())) return;
        const std::string& chosen = now[std::size_t(index)];
        rows->data->parameterVariableId = chosen == noVariables ? "" : chosen;
        rows->changed();
      });
}

void addColour(const Rows& rows) {
  Colour colour;
  const bool isAny = Ui::TryResolveColorForUi(rows->data->parameterConstantValue, colour);
  // An unreadable constant is shown as fully transparent, while the dialog then starts with white,
  // which is what the failed conversion leaves in colour.
  rows->form->AddDynamicColorRow("Color:", isAny ? colour : Colour{0, 0, 0, 0}, [rows, colour] {
    Ui::OpenScenarioColorPickerDialog(rows->form, colour, [rows](Colour chosen) {
      rows->data->parameterConstantValue = codeOf(chosen);
      // The row and its callback hold the old colour, so they are replaced. This also renews the
      // preview.
      call(rows->rebuild);
      call(rows->onChanged);
    });
  });
}

void addFaction(const Rows& rows) {
  // Static, so the callback below can use it without capturing it.
  static const auto& factions = engine::enumTable<c::Factions>().members;
  std::string& constant = rows->data->parameterConstantValue;
  const int value = Labels::ResolveFactionConstantIndex(constant);
  // Searched by value, because a faction's value need not be its position. With the values 0, 5
  // and 9, the constant 5 selects position 1.
  const auto found = std::ranges::find(factions, value, &engine::EnumTable::Member::value);
  const auto selected = std::size_t(found == factions.end() ? 0 : found - factions.begin());
  // Stores the number of the faction shown, so that data and display agree even if the constant
  // was unknown and the first faction was selected. onChanged is not called for this.
  constant = std::to_string(factions[selected].value);
  rows->form->AddDynamicComboboxRow(
      "Faction:", Labels::GetFactionDropdownValues(), int(selected), [rows](int index) {
        if (index < 0 || index >= int(factions.size())) return;
        rows->data->parameterConstantValue = std::to_string(factions[std::size_t(index)].value);
        rows->changed();
      });
}

void addConstant(const Rows& rows) {
  const QD_SpawnBehaviorData& data = *rows->data;
  // Remembered so that addOperation's callback can change the placeholder.
  rows->value = rows->form->AddDynamicInputRow(
      "Value:", data.parameterConstantValue,
      Ui::GetParameterPlaceholder(data.parameter, data.parameterOperation),
      [rows](const std::string& text) {
        // Normalised, because in the game, "1,5" would mean 15.
        double number = 0;
        // Text that is not a number is stored as typed and not rejected.
        std::string& constant = rows->data->parameterConstantValue;
        constant =
            Numbers::TryParse(text, false, number) ? Numbers::NormalizeNumericInput(text) : text;
        // Shows the author what was stored; silent, so that it doesn't start another edit.
        rows->value->Input()->setSilent(constant);
        rows->changed();
      });
}

}  // namespace

void Ui::BuildModifyParameterRows(const Form& form, const Behaviour& data,
                                  const GetVariables& getNumericVariablesByScope,
                                  const Action& onChanged, const Action& rebuild) {
  // The three empty entries are the row references, which are filled in as the rows are added.
  const Rows rows = std::make_shared<ParameterRows>(
      ParameterRows{form, data, getNumericVariablesByScope, onChanged, rebuild, {}, {}, {}});
  const bool isNumeric = IsNumericModifyParameter(data->parameter);
  // Colours and factions can only be set to a constant. This is enforced before the rows are
  // added, because they and the preview read these fields, which may still hold choices made for a
  // numeric parameter.
  if (!isNumeric) {
    data->parameterOperation = Operation::Set;
    data->parameterValueSource = Sources::Constant;
  }
  const Ids parameters = Labels::GetParameterDropdownValues();
  form->AddDynamicComboboxRow("Parameter:", parameters, int(data->parameter),
                              [rows, count = parameters.size()](int index) {
                                if (!choose(rows->data->parameter, index, count)) return;
                                // Operation, source and value rows all depend on the parameter, so
                                // they are created again.
                                call(rows->rebuild);
                                call(rows->onChanged);
                              });
  addOperation(rows, isNumeric);
  if (isNumeric) addSource(rows);
  // Colour and faction need their own controls and are checked before the source, which only
  // numeric parameters can choose.
  if (data->parameter == Parameters::Color)
    addColour(rows);
  else if (data->parameter == Parameters::Faction)
    addFaction(rows);
  else if (data->parameterValueSource == Sources::Variable)
    addVariable(rows);
  else
    addConstant(rows);
  // Added last, because the functions above may still correct the operation or the faction that
  // the preview describes.
  rows->preview = form->AddDynamicPreviewRow("Preview:", Labels::BuildModifyParameterPreview(data));
}

// --- Colours ---

bool Ui::TryResolveColorForUi(const std::string& raw, Colour& color) {
  if (QD_ScenarioRuntime::TryResolveColorConstant(raw, color)) return true;
  // On failure the colour is still set, to opaque white, so callers can use it as a starting point
  // even when the result is false.
  color = {1, 1, 1, 1};
  return false;
}

void Ui::OpenScenarioColorPickerDialog(const Ref<InEditor_UI_Window>& form, Colour initial,
                                       const std::function<void(Colour)>& onSelect) {
  if (!form || !onSelect) return;
  const auto window = InEditor_UI_ScenarioWindow::TryGetInstance();
  // The dialog's template belongs to the scenario window. Without that window, the reference stays
  // empty, so a warning is logged and onSelect is never called.
  const auto dialog =
      window ? window->Scenario_GetTreeColorPickerDialogTemplate() : Ref<engine::SceneObject>();
  if (!dialog)
    return engine::log::warning(
        "[SpawnBehaviorForm] The scenario window has no colour picker dialog template.");
  const auto canvas = form->object().getInParents<engine::Canvas>();
  // The form's canvas becomes the parent if there is one; otherwise the dialog is opened without a
  // parent.
  engine::ColourDialog::open(dialog, canvas ? &canvas->object() : nullptr, initial, onSelect);
}
