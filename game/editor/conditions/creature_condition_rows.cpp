// InEditor_UI_ScenarioConditionWindow: rows for conditions on creatures.
#include <set>

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/combat/effects/effect_asset.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/forms/form_numbers.h"
#include "game/foundation/constants.h"
#include "game/foundation/lists.h"
#include "game/maps/lists/dropdowns.h"
#include "game/monsters/kinds.h"
#include "game/scenario/model/context.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/runtime/zone.h"

using Window = InEditor_UI_ScenarioConditionWindow;
using Data = QD_ConditionData;
using Numbers = InEditor_DynamicFormNumberUtil;
using Texts = std::vector<std::string>;
using Params = QD_CreatureConditionParams;
using Sources = QD_CreatureSelectionSource;
using ValueTypes = QD_ScenarioVariable::ValueTypes;

namespace {

// Shown by both creature variable rows, left and right, when the chosen scope has no variable of
// type Creature.
constexpr char noCreatureVariables[] = "<no creature variables>";

// Names that are in both enums are only added once.
Texts BuildAllEffectNames() {
  // Buff names keep their enum order and come first; a debuff name is appended if no earlier entry
  // equals it. The names double as stored values in `compareValue`, so a name found in both enums
  // matches a single option.
  Texts names = InEditor_UI_DynamicEditorFormWindow::GetEnumNames<BuffTypes>();
  for (const auto& name : InEditor_UI_DynamicEditorFormWindow::GetEnumNames<DebuffTypes>())
    if (!contains(names, name)) names.push_back(name);
  return names;
}

// The set sorts the ids and drops duplicates, and blank ids are removed after trimming. For
// example, zones with the ids " b", "a", "a" and "" give "a", "b".
Texts GetScenarioZoneIds() {
  std::set<std::string> ids;
  for (const auto& zone : engine::findAll<QD_ScenarioZone>())
    ids.emplace(engine::texts::trimmed(zone->GetZoneId()));
  ids.erase("");
  return {ids.begin(), ids.end()};
}

// Without an editor or an open map the list is empty rather than an error, so the form can still
// be built.
Texts groupKeys() {
  const auto editor = InEditor_Manager::Instance;
  return editor && editor->CurrentMap
             ? QD_ScenarioCreatureGroupQueries::BuildSortedGroupKeyList(*editor->CurrentMap)
             : Texts();
}

}  // namespace

// The repair and the automatic choice of a variable come before the first row, because rows read
// the condition's values while they are being created. The variable is chosen here after a change
// and not on opening, so merely looking at a condition doesn't fill in its empty variables.
void Window::BuildCreatureRows() {
  _data->RepairCreaturePropertiesCompareStaleCompareValue();
  if (choosesFirst_) TrySyncCreatureVariableSelection();
  // The source decides which rows follow, hence the rebuild. A source other than MapCreature or
  // Variable needs no further row to identify the creature.
  addEnumRow("Creature source:", &Data::creatureSource, Then::Rebuild);
  if (_data->creatureSource == Sources::MapCreature) {
    addMapChoiceRow(
        "Map creature:", QD_ScenarioMapCreatureDropdown::Build(_data->creatureMapCreatureId),
        "(no creatures on map)", &Data::creatureMapCreatureId);
  } else if (_data->creatureSource == Sources::Variable) {
    // A variable id belongs to its scope, so it is cleared when the scope changes. This happens
    // before the rebuild, which can then choose a variable from the new scope.
    addEnumRow("Variable scope:", &Data::creatureVariableScope, Then::Rebuild,
               [data = _data] { data->creatureVariableId.clear(); });
    addChoiceRow(
        "Creature variable:", variablesOf(_data->creatureVariableScope, ValueTypes::Creature),
        &Data::creatureVariableId, noCreatureVariables);
  }
  // Effects, factions, mob classes, priorities and numbers share `compareValue`, so a value left
  // by the previous field can be meaningless for the next. After a switch from a numeric field
  // holding "50" to HasEffect, "50" is no effect name and is cleared. This is done on the switch
  // and not in every build, so a stored effect that is no longer in the enums stays visible when
  // the window opens.
  addEnumRow("Creature field:", &Data::creatureParam, Then::Rebuild, [data = _data] {
    data->RepairCreaturePropertiesCompareStaleCompareValue();
    if (data->creatureParam == Params::HasEffect &&
        !contains(BuildAllEffectNames(), data->compareValue))
      data->compareValue.clear();  // from another field
  });
  addEnumRow("Compare:", &Data::compareType);
  BuildCreatureValueRow();
}

// SameCreature, Type and SpecialProperty store their value in fields of their own; the other cases
// use the text in `compareValue`. A new field that isn't a number needs its own case, or it gets
// the numeric input of the default case.
void Window::BuildCreatureValueRow() {
  switch (_data->creatureParam) {
    case Params::SameCreature:
      addEnumRow("Right variable scope:", &Data::creatureRightVariableScope, Then::Rebuild,
                 [data = _data] { data->creatureRightVariableId.clear(); });
      return addChoiceRow("Right creature variable:",
                          variablesOf(_data->creatureRightVariableScope, ValueTypes::Creature),
                          &Data::creatureRightVariableId, noCreatureVariables);
    case Params::Type:
      return addEnumRow("Type:", &Data::creatureKind);
    case Params::Faction:
      return AddStringEnumValueCombobox<c::Factions>("Faction:");
    case Params::SpecialProperty:
      return addEnumRow("Special property:", &Data::creatureSpecialProperty);
    case Params::HasEffect:
      return addChoiceRow("Effect:", BuildAllEffectNames(), &Data::compareValue, "<no effects>");
    case Params::MobClass:
      return AddStringEnumValueCombobox<MobClassess>("Mob class:");
    case Params::MobPriority:
      return AddStringEnumValueCombobox<MobPriority>("Mob priority:");
    default:
      return addTextRow(
          "Value:", [data = _data] { return data->compareValue; }, "number",
          [data = _data](const std::string& typed) {
            // Text that can't be parsed leaves the stored value as it was, so typing "abc" over
            // "50" keeps "50". `number` merely receives the parsed result; what gets stored is the
            // normalized text.
            double number = 0;
            if (Numbers::TryParse(typed, false, number))
              data->compareValue = Numbers::NormalizeNumericInput(typed);
          });
  }
}

void Window::TrySyncCreatureVariableSelection() {
  if (_data->type != Types::CreaturePropertiesCompare || _data->creatureSource != Sources::Variable)
    return;
  // `id` is a reference into the condition, so choosing writes straight to it.
  const auto choose = [&](QD_VariableScopes scope, std::string& id, const std::string& preferred) {
    const Texts ids = variablesOf(scope, ValueTypes::Creature);
    // The default variable of new conditions may not exist for the event.
    const bool isChosen = !id.empty() && id != QD_ScenarioEventContextVars::EnteredCreature;
    // An id that was really chosen is kept, even if its variable no longer exists. With "a" and
    // "b" available, an empty id becomes "b" if that is preferred and otherwise "a".
    // EnteredCreature is kept if the scope offers it and replaced if not.
    if (ids.empty() || isChosen || contains(ids, id)) return;
    id = contains(ids, preferred) ? preferred : ids.front();
  };
  // The opener may leave this function empty, and calling an empty std::function would throw.
  const std::string preferred = opener_.getPreferredCreatureContextVariableId
                                    ? opener_.getPreferredCreatureContextVariableId()
                                    : std::string();
  // The event's creature is preferred for the left side alone; the right side falls back to the
  // first variable of its scope.
  choose(_data->creatureVariableScope, _data->creatureVariableId, preferred);
  if (_data->creatureParam == Params::SameCreature)
    choose(_data->creatureRightVariableScope, _data->creatureRightVariableId, "");
}

// Zone and group have separate fields, so changing the scope doesn't discard what was chosen for
// the other one. Other scopes need no such row.
void Window::BuildCreatureCountRows() {
  addEnumRow("Scope:", &Data::creatureCountScope, Then::Rebuild);
  if (_data->creatureCountScope == QD_CreatureCountScopes::Zone)
    addChoiceRow("Zone:", GetScenarioZoneIds(), &Data::creatureCountZoneId, "<no zones>");
  else if (_data->creatureCountScope == QD_CreatureCountScopes::Group)
    addChoiceRow("Group:", groupKeys(), &Data::creatureCountGroupKey, "<no groups>");
  addEnumRow("Faction:", &Data::creatureCountFactionFilter);
  addEnumRow("Compare:", &Data::compareType);
  // The count is kept as an integer in `intParam`, not in `compareValue`. Input that can't be
  // parsed leaves it unchanged, and the field shows the stored count again.
  addTextRow(
      "Count:", [data = _data] { return std::to_string(data->intParam); }, "0",
      [data = _data](const std::string& typed) {
        double count = 0;
        if (Numbers::TryParse(typed, true, count)) data->intParam = int(count);
      });
}
