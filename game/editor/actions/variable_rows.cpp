// InEditor_UI_ScenarioActionWindow: rows for actions that change a variable.
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/rows/param_row.h"
#include "game/editor/rows/text_rows.h"
#include "game/foundation/lists.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/model/zone_variables.h"

using Window = InEditor_UI_ScenarioActionWindow;
using Ids = Window::Ids;
using Types = QD_ActionData::ActionTypes;
using Numbers = InEditor_DynamicFormNumberUtil;
using Operation = QD_VariableOperationTypes;
using Source = QD_VariableOperationValueSource;
using Query = QD_VariableOperationQueryType;
using Value = QD_ScenarioVariable::ValueTypes;

static bool isNumeric(const QD_ScenarioVariable& variable) {
  return variable.valueType == Value::Int || variable.valueType == Value::Float;
}

// --- Compatible settings ---

Ids Window::GetCompatibleVariableIds() const {
  // Operations other than Set calculate, so they only get numeric variables. Set takes any
  // variable of the scope.
  if (_data->variableOperation != Operation::Set)
    return GetNumericVariableIdsByScope(_data->variableScope);
  return opener_.getVariablesByScope ? opener_.getVariablesByScope(_data->variableScope) : Ids();
}

Ids Window::GetCompatibleRightVariableIds() const {
  const QD_VariableScopes scope = _data->rightVariableScope;
  // The target decides what fits on the right. Set needs the same type, so a Bool only takes a
  // Bool, while calculations may mix Int and Float. While the target is unknown, the whole scope
  // is offered.
  const Variable target = ResolveVariable(_data->variableScope, _data->variableId);
  if (!target) return opener_.getVariablesByScope ? opener_.getVariablesByScope(scope) : Ids();
  return _data->variableOperation == Operation::Set ? variableIds(scope, {target->valueType})
                                                    : GetNumericVariableIdsByScope(scope);
}

void Window::EnsureCompatibleVariableSelection() {
  if (_data->type != Types::VariableOperation) return;
  // Replaces an id that is not on offer, including one that no longer exists, with the first that
  // is. If a calculation has "title" stored and the numeric ids are "gold" and "hp", it becomes
  // "gold"; without candidates it becomes empty.
  const Ids ids = GetCompatibleVariableIds();
  if (!contains(ids, _data->variableId)) _data->variableId = ids.empty() ? "" : ids.front();
}

// The counterpart of EnsureCompatibleVariableSelection: it keeps the variable and gives up the
// operation. An unknown variable leaves the operation alone, since its type can't be judged.
void Window::EnsureVariableOperationCompatibleWithSelectedVariable() {
  const Variable target = ResolveVariable(_data->variableScope, _data->variableId);
  if (_data->type == Types::VariableOperation && target && !isNumeric(*target))
    _data->variableOperation = Operation::Set;
}

// Brings the constant into the form its variable's type expects, so that text left over from
// another type or mistyped never stays in a number or a Bool. Other sources don't use the
// constant, and without a known variable there is no type to go by, so both cases leave it
// unchanged.
void Window::NormalizeValueBySelectedVariable() {
  if (_data->type != Types::VariableOperation || _data->valueSource != Source::Constant) return;
  const Variable target = ResolveVariable(_data->variableScope, _data->variableId);
  if (!target) return;
  std::string& value = _data->value;
  double number = 0;  // stays 0 if the text is invalid
  bool truth = false;
  switch (target->valueType) {
    case Value::Int:
      Numbers::TryParse(value, true, number);
      value = std::to_string(int(number));
      break;
    case Value::Float:
      Numbers::TryParse(value, false, number);
      value = engine::texts::plainNumber(number, "0.###");
      break;
    case Value::Bool:
      // Only text that parses as true gives "true"; false and unreadable text both end as "false".
      value = QD_ScenarioNumberParse::tryParseBool(value, truth) && truth ? "true" : "false";
      break;
    case Value::Creature:
      value = std::string(engine::texts::trimmed(value));
      break;
    case Value::CustomZone:
      value = ResolveCustomZoneConstantValue(value);
      break;
    case Value::String:
    case Value::Object:
      break;
  }
}

// An empty text or "0", as left behind by a number, counts as no choice and gives the first zone.
// With the zones "hall" and "crypt", "0" becomes "hall", while " crypt " is only trimmed. An
// unknown id is kept, and so is the text if the map has no zones.
std::string Window::ResolveCustomZoneConstantValue(const std::string& text) const {
  const std::string id(engine::texts::trimmed(text));
  const Ids zones = GetSpawnZoneIds();
  return zones.empty() || (!id.empty() && id != "0") ? id : zones.front();
}

void Window::RefreshRightVariableDropdown() {
  if (_data->type != Types::VariableOperation || _data->valueSource != Source::Variable) return;
  const Ids ids = GetCompatibleRightVariableIds();
  std::string& id = _data->rightVariableId;
  // An id that no longer resolves is kept, so the broken reference stays visible instead of
  // silently turning into another variable. Only an empty id, or one of an existing but unsuitable
  // variable, is replaced by the first suitable one.
  const bool isLost = !id.empty() && !ResolveVariable(_data->rightVariableScope, id);
  if (!isLost && !contains(ids, id)) id = ids.empty() ? "" : ids.front();
}

// Restores the agreement between operation, variable, constant and source variable after one of
// them has changed. Each step relies on the ones before it.
void Window::ensureCompatibility() {
  if (_data->type != Types::VariableOperation) return;
  // The operation goes first, because the list of allowed variables depends on it. If a String
  // variable was just chosen while the operation calculates, the operation becomes Set and the
  // variable stays. In the other order, the choice would be replaced by a numeric variable.
  EnsureVariableOperationCompatibleWithSelectedVariable();
  EnsureCompatibleVariableSelection();
  const Variable target = ResolveVariable(_data->variableScope, _data->variableId);
  // A number such as "5" would pass for a zone id in ResolveCustomZoneConstantValue and be kept.
  // Once cleared, a constant becomes the first zone in the next step.
  if (target && target->valueType == Value::CustomZone &&
      !contains(GetSpawnZoneIds(), _data->value))
    _data->value.clear();  // from another type of variable
  NormalizeValueBySelectedVariable();
  RefreshVariableDropdown();
  RefreshRightVariableDropdown();
}

// --- Rows ---

void Window::RebuildVariableOperationRows() {
  if (choosesFirst_) {
    // Done before any row is built, because the rows below read the operation and the value that
    // these calls may change.
    EnsureVariableOperationCompatibleWithSelectedVariable();
    NormalizeValueBySelectedVariable();
  }
  if (usesComboboxes()) {
    AddSectionHeaderRow("Variable");
    addEnum("Scope:", &QD_ActionData::variableScope, [this] { ensureCompatibility(); });
    addIds("Variable:", GetCompatibleVariableIds(), &QD_ActionData::variableId, nullptr,
           [this] { ensureCompatibility(); });
  }

  AddSectionHeaderRow("Operation");
  addOperationRow();
  // Both calls check the source themselves, so only the one for the newly chosen source has an
  // effect, and Query needs neither.
  addEnum("Value Source:", &QD_ActionData::valueSource, [this] {
    NormalizeValueBySelectedVariable();
    RefreshRightVariableDropdown();
  });
  if (_data->valueSource == Source::Constant) addConstantRow();
  if (_data->valueSource == Source::Variable) addSourceVariableRows();
  if (_data->valueSource == Source::Query) addQueryRows();
  // Kept in a member so that showOperation can update the text in place.
  operationPreview_ = AddPreviewRow("Preview:", summaryOfOperation());
}

// Only numbers can be calculated with; other types only offer Set.
void Window::addOperationRow() {
  const Variable target = ResolveVariable(_data->variableScope, _data->variableId);
  // The list with the single entry needs a known, non-numeric variable whose operation is already
  // Set. If a different operation is stored, the full list appears, so that the row shows what is
  // really stored.
  if (!usesComboboxes() || !target || isNumeric(*target) ||
      _data->variableOperation != Operation::Set)
    return addEnum("Operation:", &QD_ActionData::variableOperation, [this] {
      // The selection goes first here, unlike in ensureCompatibility, so that the operation just
      // chosen wins. With a non-numeric variable, ensureCompatibility alone would turn the
      // operation back into Set.
      EnsureCompatibleVariableSelection();
      ensureCompatibility();
    });
  AddComboboxParamRow("Operation:", {engine::enumName(Operation::Set)}, 0, {});
}

// Without the scenario window there is no context, and the summary is made with a null one.
std::string Window::summaryOfOperation() const {
  const auto scenario = InEditor_UI_ScenarioWindow::TryGetInstance();
  const auto context = scenario ? scenario->CreateLogicFormatContextForSelectedTrigger() : nullptr;
  return QD_ScenarioLogicFormatting::ActionSummary(_data, context.get());
}

// Keeps the rows, because the click that ended typing must still reach its button.
void Window::showOperation() {
  // Without a preview row there is nothing to update in place, so all rows are rebuilt.
  if (operationPreview_)
    operationPreview_->Setup("Preview: " + summaryOfOperation(),
                             InEditor_DynamicFormInfoBoxType::Info);
  else
    RefreshRows();
}

// --- Constant as the source ---

void Window::addConstantRow() {
  const Data data = _data;
  const Variable target = ResolveVariable(data->variableScope, data->variableId);
  const auto store = [this, data](const std::string& value) {
    data->value = value;
    NormalizeValueBySelectedVariable();
  };
  AddSectionHeaderRow("Constant value");
  // Bool and zone constants are picked from a list, so they can't be mistyped. Other types, and
  // the mode without comboboxes, get the text row below.
  if (target && usesComboboxes() && target->valueType == Value::Bool)
    return addIds("Value (Bool):", {"false", "true"}, &QD_ActionData::value, nullptr, [] {});
  if (target && usesComboboxes() && target->valueType == Value::CustomZone)
    return addIds("Value (Custom Zone):", GetSpawnZoneIds(), &QD_ActionData::value,
                  QD_ScenarioCustomZoneVariableUtility::noZonesLabel, [] {});
  // Indexed by the integer value of the variable's type, so the entries must follow the order of
  // that enum, and a new type needs an entry here.
  const char* const placeholders[] = {"0",           "0.0",     "true/false", "text",
                                      "creature_id", "zone_id", "0"};
  constantRow_ = AddParamRow(
      "Value (" + (target ? engine::enumName(target->valueType) : "Unknown") + "):", data->value,
      target ? placeholders[int(target->valueType)] : "0", [this, store](const std::string& text) {
        store(text);
        // Shows the value as it was stored after normalising: "abc" for an Int turns into "0" in
        // the field. It is set silently so that this doesn't count as typing again.
        if (constantRow_) constantRow_->Input()->setSilent(_data->value);
        showOperation();
        notify();
      });
}

// --- Variable as the source ---

void Window::addSourceVariableRows() {
  AddSectionHeaderRow("Source variable");
  // With comboboxes the list offers only suitable variables. Without them the id is typed freely,
  // and only the preview follows.
  if (usesComboboxes())
    return addVariable(
        "Source Scope:", &QD_ActionData::rightVariableScope,
        "Source Variable:", &QD_ActionData::rightVariableId,
        [this] { return GetCompatibleRightVariableIds(); }, nullptr, [] {});
  addEnum("Source Scope:", &QD_ActionData::rightVariableScope);
  addOperand("Source Variable ID:", &QD_ActionData::rightVariableId, "other_var");
}

// A text row for an id. Typing only renews the preview, so the rows stay in place.
void Window::addOperand(const std::string& label, std::string QD_ActionData::*field,
                        const std::string& placeholder) {
  addText(label, field, placeholder, [this] { showOperation(); });
}

// --- Query as the source ---

void Window::addQueryRows() {
  using D = QD_ActionData;
  static constexpr const char* labels[] = {"Creature Count", "Random Range"};
  const Data data = _data;
  const bool isRandom = data->variableOperationQueryType == Query::RandomRange;
  // The query type decides which rows follow, so they are rebuilt after each choice.
  const auto choose = [this, data](bool random) {
    data->variableOperationQueryType = random ? Query::RandomRange : Query::CreatureCount;
    refreshAndNotify();
  };
  AddSectionHeaderRow("Query");
  if (usesComboboxes())
    AddComboboxParamRow("Query Type:", {labels[0], labels[1]}, isRandom,
                        [choose](int index) { choose(index == 1); });
  else
    AddParamRow("Query Type:", labels[isRandom], "Creature Count / Random Range",
                [choose](const std::string& text) {
                  const std::string typed = engine::texts::lower(text);
                  // Besides the label, the spelling without a space is accepted, both in any case.
                  // All other text means Creature Count, so "random" alone does too.
                  choose(typed == "random range" || typed == "randomrange");
                });
  if (!isRandom) return addCreatureCountRows();
  AppendRandomRangeBoundUi(
      {"Min", &D::variableOpRandomRangeMinSource, &D::variableOpRandomRangeMinConstant,
       &D::variableOpRandomRangeMinVariableScope, &D::variableOpRandomRangeMinVariableId});
  AppendRandomRangeBoundUi(
      {"Max", &D::variableOpRandomRangeMaxSource, &D::variableOpRandomRangeMaxConstant,
       &D::variableOpRandomRangeMaxVariableScope, &D::variableOpRandomRangeMaxVariableId});
}

// Serves Min and Max alike, since the bound names its fields through member pointers. Those
// pointers are copied into the callbacks, because the bound itself is a temporary that ends with
// the call in addQueryRows.
void Window::AppendRandomRangeBoundUi(const RandomRangeBound& bound) {
  const std::string name = bound.name;
  addEnum(name + " Source:", bound.source);
  if ((*_data).*bound.source == QD_CompareValueSources::Variable) {
    if (usesComboboxes())
      return addVariable(
          name + " Scope:", bound.scope, name + " Variable:", bound.variableId,
          [this, scope = bound.scope] { return GetNumericVariableIdsByScope((*_data).*scope); },
          nullptr, [] {});
    addEnum(name + " Scope:", bound.scope);
    return addOperand(name + " Variable:", bound.variableId, "numeric_var");
  }
  // Only chooses the placeholder; the number typed is not cut to the variable's type here.
  const Variable target = ResolveVariable(_data->variableScope, _data->variableId);
  // The callback holds the action the row was built for and writes the number to it as text.
  addNumberField(name + " Value:", (*_data).*bound.constant,
                 target && target->valueType == Value::Float ? "0.0" : "0", false,
                 [this, data = _data, constant = bound.constant](double typed) {
                   (*data).*constant = engine::texts::plainNumber(typed, "0.###");
                   showOperation();
                   return typed;
                 });
}

void Window::addCreatureCountRows() {
  using Scope = QD_CreatureCountScopes;
  const Data data = _data;
  addEnum(usesComboboxes() ? "Scope:" : "Creature Count Scope:",
          &QD_ActionData::variableOpCreatureCountScope);
  if (data->variableOpCreatureCountScope == Scope::Zone) {
    // Must run before the zone row is built, so that the row shows the zone just filled in.
    if (choosesFirst_) SyncVariableOpCreatureCountZoneIdWithAvailableZones();
    if (usesComboboxes())
      addIds("Zone:", BuildZoneOptionsForVariableCreatureQuery(),
             &QD_ActionData::variableOpCreatureCountZoneId, nullptr, [] {});
    else
      addOperand("Zone:", &QD_ActionData::variableOpCreatureCountZoneId, "altar_zone");
  }
  if (data->variableOpCreatureCountScope == Scope::Group)
    addOperand("Group:", &QD_ActionData::variableOpCreatureCountGroupKey, "room_guards");
  addEnum("Faction:", &QD_ActionData::variableOpCreatureCountFactionFilter);
}

// Includes the stored zone, even if it is no longer on the map.
Ids Window::BuildZoneOptionsForVariableCreatureQuery() const {
  Ids zones = GetSpawnZoneIds();
  const std::string& stored = _data->variableOpCreatureCountZoneId;
  // With "old" stored and only "hall" on the map, the list is "old", "hall".
  if (!stored.empty() && !contains(zones, stored)) zones.insert(zones.begin(), stored);
  return zones;
}

// Fills in the first zone if none is stored, and returns true only if it wrote one. Since the
// options include the stored zone, one that has vanished from the map counts as available and is
// kept.
bool Window::SyncVariableOpCreatureCountZoneIdWithAvailableZones() {
  const Ids zones = BuildZoneOptionsForVariableCreatureQuery();
  std::string& stored = _data->variableOpCreatureCountZoneId;
  const std::string id(engine::texts::trimmed(stored));
  // Skips empty ids, which would not be a choice.
  const auto real = std::ranges::find_if(zones, [](const auto& zone) { return !zone.empty(); });
  if ((!id.empty() && contains(zones, id)) || real == zones.end()) return false;
  stored = *real;
  return true;
}
