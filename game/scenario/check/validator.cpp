/*
 * Checks the scenario of a map and collects the issues in one report. Validate() first removes
 * cycles from the action flows, then fills ScenarioFacts with the names that the map and the
 * actions provide, and then runs checks that look names up there. The tables of names have to be
 * complete before the triggers are checked, because an event may wait for a name that a later
 * trigger provides. The trigger's label and local variables in the facts are replaced as the loop
 * moves on, so they describe one trigger at a time. That loop ends early once the report is full.
 */
#include "game/scenario/check/validator.h"

#include <algorithm>
#include <map>

#include "engine/storage/trimmed.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/saveable.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/check/checks.h"
#include "game/scenario/check/formatting.h"

using engine::texts::trimmed;
using Report = QD_ScenarioValidator::ValidationReport;
using EventTypes = QD_EventData::EventTypes;

namespace {

using Ids = ScenarioFacts::Ids;
using Places = std::vector<std::string>;

// The separator is left out while the text is still empty, so {"2", "5"} with ", " gives "2, 5"
// and an empty list gives an empty text.
std::string joined(const Places& places, const std::string& between) {
  std::string text;
  for (const std::string& place : places) text += (text.empty() ? "" : between) + place;
  return text;
}

// Groups places by id, in the order in which the ids were first added.
class PlacesById {
 public:
  void add(const std::string& id, std::string place) {
    // lists_.size() is the position that a new id gets on the next line. For a known id emplace()
    // changes nothing, and `found` leads to the list that it already has.
    const auto [found, isNew] = positions_.emplace(id, lists_.size());
    if (isNew) lists_.emplace_back(id, Places());
    lists_[found->second].second.push_back(std::move(place));
  }
  void forEachDuplicate(auto report) const {
    for (const auto& [id, places] : lists_)
      if (places.size() > 1) report(id, places);
  }

 private:
  // Each value is an index into lists_. An index stays valid when the vector grows, which a
  // pointer would not.
  std::map<std::string, std::size_t> positions_;
  std::vector<std::pair<std::string, Places>> lists_;
};

// --- Tables ---

Ids BuildSpawnZoneIds(const QuarrydeepMap& map) {
  Ids ids;
  for (const DungObject& object : map.savingObjects) {
    if (!object.scenarioSpawnZone) continue;
    // The zone's own id wins, and the object's id is used only if that is empty. A zone with
    // neither adds nothing.
    const std::string& id =
        object.scenarioSpawnZoneId.empty() ? object.scenarioObjectId : object.scenarioSpawnZoneId;
    if (!id.empty()) ids.insert(id);
  }
  return ids;
}

// A set hides repeated ids, so ValidateDuplicateScenarioObjectIds() goes through the objects of
// the map again.
Ids BuildMapObjectUniqueIds(const QuarrydeepMap& map) {
  Ids ids;
  for (const DungObject& object : map.savingObjects)
    if (!object.scenarioObjectId.empty()) ids.insert(object.scenarioObjectId);
  return ids;
}

// Adds the ids of creatures and objects that are spawned later.
void addNamesGivenByActions(ScenarioFacts& facts) {
  using Actions = QD_ActionData::ActionTypes;
  const auto add = [](Ids& ids, const std::string& id) {
    // Names are stored without surrounding spaces because ValidateEvent() trims the id that it
    // looks up. A name of spaces alone adds nothing.
    if (!trimmed(id).empty()) ids.emplace(trimmed(id));
  };
  const auto addCreatures = [&](const QD_List<QD_SpawnCreatureEntryData>& rows) {
    for (const auto& row : rows)
      if (row) add(facts.mapCreatureIds, row->scenarioSpawnMapCreatureId);
  };
  // Pools and SpawnCreature actions use the same kind of rows, so ids from both end up in
  // mapCreatureIds.
  for (const auto& pool : facts.scenario.creatureSpawnPools)
    if (pool) addCreatures(pool->entries);
  const auto addNamesOf = [&](QD_ActionNode& node) {
    if (node.kind != QD_ActionNodeKind::Leaf || !node.leafAction) return;
    const QD_ActionData& action = *node.leafAction;
    if (action.type == Actions::StartTimer) add(facts.startedTimers, action.stringParam);
    if (action.type == Actions::EmitCustomEvent) add(facts.emittedEvents, action.stringParam);
    if (action.type == Actions::SpawnCreature) addCreatures(action.spawnCreatureEntries);
    // The rows below count only for SpawnObject. An action of another type may still hold such
    // rows, and their ids are not added.
    if (action.type != Actions::SpawnObject) return;
    for (const auto& row : action.spawnObjectEntries)
      if (row) {
        add(facts.mapObjectUniqueIds, row->scenarioSpawnObjectId);
        // The path is kept as well as the id, because isDestroyedAs() also accepts a name that is
        // found inside the template.
        add(facts.objectTemplates, row->prefabPath);
      }
  };
  // Disabled triggers are included, so a timer that only a disabled trigger starts still counts as
  // started.
  for (const auto& trigger : facts.scenario.triggers)
    if (trigger) forEachFlowNode(trigger->actionFlowRoots, addNamesOf);
}

Ids BuildAllTriggerIds(const QD_ScenarioData& scenario) {
  Ids ids;
  for (const auto& trigger : scenario.triggers)
    if (trigger && !trigger->id.empty()) ids.insert(trigger->id);
  return ids;
}

// Maps ids to variables and reports the entries that cannot be used. The first variable with an id
// stays in the map and later ones are only reported, so lookups find the first. Positions start at
// 0, as in "Global variable #0 is null."
ScenarioFacts::Variables BuildVariableMap(const QD_List<QD_ScenarioVariable>& list,
                                          const std::string& sourceLabel, Report& report) {
  ScenarioFacts::Variables variables;
  for (std::size_t i = 0; i < list.size(); ++i) {
    const std::string position = sourceLabel + " variable #" + std::to_string(i);
    if (!list[i])
      report.AddWarning(position + " is null.");
    else if (list[i]->id.empty())
      report.AddError(position + " has empty id.");
    else if (!variables.emplace(list[i]->id, list[i]).second)
      report.AddError(sourceLabel + " has duplicate variable id '" + list[i]->id + "'.");
  }
  return variables;
}

// --- The scenario as a whole ---

void ValidateDuplicateCustomMenuCallbackIds(const QD_ScenarioData& scenario, Report& report) {
  // Disabled triggers are skipped, unlike in the check of timers. emplace() keeps the first label,
  // so with triggers A, B and C sharing one id there are two errors: A and B, then A and C.
  std::map<std::string, std::string> labels;  // of the first trigger with this id
  for (std::size_t i = 0; i < scenario.triggers.size(); ++i) {
    const QD_TriggerData* trigger = scenario.triggers[i].get();
    if (!trigger || !trigger->enabled) continue;
    const QD_EventData& event = trigger->eventData;
    if (event.type != EventTypes::OnCustomMenuChoice || event.stringParam.empty()) continue;
    const std::string label = QD_ScenarioValidator::BuildTriggerLabel(int(i), trigger);
    const auto [first, isNew] = labels.emplace(event.stringParam, label);
    if (!isNew)
      report.AddError("Duplicate OnCustomMenuChoice callback id '" + event.stringParam +
                      "': " + first->second + " and " + label + ".");
  }
}

void ValidateDuplicateScenarioObjectIds(const QuarrydeepMap& map, Report& report) {
  PlacesById objects;
  // Objects without an id are left out, otherwise they would all count as duplicates of each
  // other. The same id at indices 2 and 5 gives one error that lists "2, 5".
  for (std::size_t i = 0; i < map.savingObjects.size(); ++i)
    if (const std::string& id = map.savingObjects[i].scenarioObjectId; !id.empty())
      objects.add(id, std::to_string(i));
  objects.forEachDuplicate([&](const std::string& id, const Places& indices) {
    report.AddError("Duplicate scenarioObjectId '" + id + "' on " + std::to_string(indices.size()) +
                    " map objects (savingObjects indices: " + joined(indices, ", ") + ").");
  });
}

// Collects the places of StartTimer actions, branch by branch. The path grows with each level: the
// third node in the "then" branch of the first root is "flow[0]/then[2]". The recursion ends only
// because Validate() has removed cycles from the flows.
void CollectStartTimerIdLocations(const QD_List<QD_ActionNode>& nodes, const std::string& label,
                                  const std::string& pathPrefix, PlacesById& timers) {
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    // Null nodes are skipped but keep their index, so the path matches the position in the list.
    if (!nodes[i]) continue;
    const QD_ActionNode& node = *nodes[i];
    const std::string path = pathPrefix + "[" + std::to_string(i) + "]";
    const auto walk = [&](const QD_List<QD_ActionNode>& branch, const std::string& name) {
      CollectStartTimerIdLocations(branch, label, path + name, timers);
    };
    // Only the branches that belong to the node's kind are followed. Children left in the other
    // lists of a node are not counted.
    if (node.kind == QD_ActionNodeKind::Leaf && node.leafAction &&
        node.leafAction->type == QD_ActionData::ActionTypes::StartTimer) {
      const std::string id(trimmed(node.leafAction->stringParam));
      if (!id.empty()) timers.add(id, label + " @ " + path);
    } else if (node.kind == QD_ActionNodeKind::Loop) {
      walk(node.loopBody, "/loop");
    } else if (node.kind == QD_ActionNodeKind::Switch) {
      for (std::size_t k = 0; k < node.switchCases.size(); ++k)
        if (node.switchCases[k]) walk(node.switchCases[k]->children, "/case" + std::to_string(k));
      walk(node.switchDefaultChildren, "/default");
    } else if (node.kind == QD_ActionNodeKind::If) {
      walk(node.thenChildren, "/then");
      walk(node.elseChildren, "/else");
    }
  }
}

void ValidateDuplicateStartTimerIds(const QD_ScenarioData& scenario, Report& report) {
  // One collection serves all triggers, so an id counts as duplicate both within a trigger and
  // across triggers.
  PlacesById timers;
  for (std::size_t i = 0; i < scenario.triggers.size(); ++i)
    if (const QD_TriggerData* trigger = scenario.triggers[i].get())
      CollectStartTimerIdLocations(trigger->actionFlowRoots,
                                   QD_ScenarioValidator::BuildTriggerLabel(int(i), trigger), "flow",
                                   timers);
  timers.forEachDuplicate([&](const std::string& id, const Places& places) {
    report.AddWarning("Duplicate StartTimer id '" + id + "' used in: " + joined(places, "; ") +
                      ".");
  });
}

// --- One trigger ---

void ValidateTriggerExecution(const IssuePlace& place, const QD_TriggerData& trigger) {
  if (!isMember(trigger.executionMode))
    place.warning(": unknown execution mode " + engine::enumName(trigger.executionMode) + ".");
  // The interval and the count matter only for Repeat, so other modes, including unknown ones, end
  // here. An interval of 0 is accepted, and the count is not looked at if the trigger repeats
  // forever.
  if (trigger.executionMode != QD_TriggerExecutionModes::Repeat) return;
  if (trigger.repeatIntervalSeconds < 0) place.error(": Repeat interval must be >= 0.");
  if (!trigger.repeatForever && trigger.repeatCount < 1)
    place.error(": Repeat count must be >= 1 when not infinite.");
}

// The message for an event without a name. Most such events never happen.
struct EmptyEvent {
  EventTypes type;
  const char* text;
  // The method of IssuePlace that reports the message. Rows that give none use lost().
  void (IssuePlace::*say)(const std::string&) const = &IssuePlace::lost;
};
// OnEnterZone is the exception that gets a warning: without a zone id it still fires.
constexpr EmptyEvent emptyEvents[] = {
    {EventTypes::OnTimerElapsed, ": OnTimerElapsed has empty timer id."},
    {EventTypes::OnCustomEvent, ": OnCustomEvent has empty custom event id."},
    {EventTypes::OnCustomMenuChoice, ": OnCustomMenuChoice has empty callback event id."},
    {EventTypes::OnEnterZone, ": OnEnterZone has empty zone id (will fire for any zone).",
     &IssuePlace::warning},
    {EventTypes::OnCreatureGroupCleared,
     ": OnCreatureGroupCleared has empty groupKey and will never match."},
};

// Some objects report their destruction under a name from their template.
bool isDestroyedAs(const ScenarioFacts& facts, const std::string& id) {
  // The lookup by id comes first because the search after it loads templates. Those are loaded one
  // by one until an objective has this id, so an unknown name costs a load of every template path
  // in the set.
  return facts.mapObjectUniqueIds.contains(id) ||
         std::ranges::any_of(facts.objectTemplates, [&](const std::string& path) {
           const auto model = SavingObject::LoadPrefabFromStoredPath(path);
           // A template that cannot be loaded gives no objective and simply does not match.
           const auto objective =
               model ? model->getInChildren<QD_ScenarioObjectiveObject>() : nullptr;
           return objective && objective->objectiveId == id;
         });
}

// Reports events that never happen because nothing has the expected name.
void validateAwaitedName(const ScenarioFacts& facts, const IssuePlace& place, EventTypes type,
                         const std::string& id) {
  // Puts the message together from the type, the id and the words around it, for instance
  // "OnTimerElapsed timer 'boss' is started by no action." Nothing is reported for a known name.
  const auto expect = [&](bool isKnown, const char* before, const char* after) {
    if (!isKnown) place.lost(": " + engine::enumName(type) + before + id + after);
  };
  switch (type) {
    case EventTypes::OnTimerElapsed:
      return expect(facts.startedTimers.contains(id), " timer '", "' is started by no action.");
    case EventTypes::OnObjectDestroyed:
      return expect(isDestroyedAs(facts, id), objectLost.before, objectLost.after);
    case EventTypes::OnCreatureGroupCleared:
      return expect(facts.producerGroupKeys.contains(id), groupLost.before, groupLost.after);
    case EventTypes::OnVariableChanged:
      // Either scope will do. localVars has to hold the variables of this trigger by now, which
      // validateTrigger() ensures.
      return expect(facts.globalVars.contains(id) || facts.localVars.contains(id),
                    " references missing variable '", "'.");
    case EventTypes::OnEnterZone:
      return expect(facts.spawnZoneIds.contains(id), " zone '", "' was not found.");
    case EventTypes::OnCustomEvent:
      return expect(facts.emittedEvents.contains(id), " event '", "' is emitted by no action.");
    default:
      return;
  }
}

void ValidateEvent(const ScenarioFacts& facts, const IssuePlace& place, const QD_EventData& event) {
  // An id of spaces alone becomes empty here and is reported as missing.
  const std::string id(trimmed(event.stringParam));
  for (const EmptyEvent& empty : emptyEvents)
    if (event.type == empty.type && id.empty()) (place.*empty.say)(empty.text);
  // This check also gets an empty id, because emptyEvents has no row for OnObjectInteracted.
  if (event.type == EventTypes::OnObjectInteracted)
    validateMapObjectId(facts, place.within(": OnObjectInteracted"), id);
  // An empty id is not looked up, otherwise a timer event without an id would be reported twice.
  if (!id.empty()) validateAwaitedName(facts, place, event.type, id);
  if (!isMember(event.type))
    place.warning(": unknown event type " + engine::enumName(event.type) + ".");
}

// The caller has to set facts.triggerLabel first, since the place and the messages about local
// variables use it. An empty id is reported as empty and not as a duplicate, even if several
// triggers have none.
void validateTrigger(ScenarioFacts& facts, const QD_TriggerData& trigger, bool isDuplicate) {
  const IssuePlace place(facts.report, facts.triggerLabel);
  if (trigger.id.empty())
    place.error(": id is empty.");
  else if (isDuplicate)
    place.error(": duplicate id '" + trigger.id + "'.");
  // This replaces the variables of the previous trigger and has to come before the checks below,
  // which get them through `facts`.
  facts.localVars =
      BuildVariableMap(trigger.localVariables, facts.triggerLabel + " Local", facts.report);
  ValidateTriggerExecution(place, trigger);
  ValidateEvent(facts, place, trigger.eventData);
  ValidateConditions(facts, trigger.id, trigger.conditions,
                     QD_ScenarioValidationFormatting::DescribeTriggerConditionLocation);
  ValidateActionFlow(facts, trigger);
}

}  // namespace

void Report::add(ValidationIssue issue) {
  // The issue that meets the limit is not stored: a note that the rest was not checked takes its
  // place. Once isFull() is true, further issues are dropped without a trace.
  if (issues.size() < mostIssues)
    issues.push_back(std::move(issue));
  else if (!isFull())
    issues.push_back({true, "Слишком много ошибок: остальное не проверено."});
}

int Report::ErrorCount() const {
  return int(std::ranges::count_if(issues, &QD_ScenarioValidator::ValidationIssue::isError));
}

// Gives "Trigger #0 [title] (id: x)", with placeholders for an empty title or id, and just
// "Trigger #0" for a null trigger. The index starts at 0 and is the position in the list, so null
// and disabled triggers count too.
std::string QD_ScenarioValidator::BuildTriggerLabel(int triggerIndex,
                                                    const QD_TriggerData* trigger) {
  const std::string label = "Trigger #" + std::to_string(triggerIndex);
  if (!trigger) return label;
  const auto named = [](const std::string& text, const char* none) {
    return text.empty() ? none : QD_ScenarioValidationFormatting::shortened(text);
  };
  return label + " [" + named(trigger->title, "<untitled>") +
         "] (id: " + named(trigger->id, "<no-id>") + ")";
}

Report QD_ScenarioValidator::Validate(QuarrydeepMap* map, QD_CustomMenuCostUse use) {
  Report report;
  if (!map) {
    report.AddError("Map is null.");
    return report;
  }
  QD_ScenarioData& scenario = map->scenarioData;
  // A disabled scenario gives an empty report, and its flows are left as they are. For an enabled
  // one, the removal of cycles below changes the map itself.
  if (!scenario.enabled) return report;
  // All checks below rely on this.
  for (const auto& trigger : scenario.triggers)
    if (trigger) QD_ActionFlowSerialization::RemoveReferenceCyclesInPlace(trigger->actionFlowRoots);

  // The facts refer to `report` and `scenario` and do not own them, so they must not outlive this
  // call.
  ScenarioFacts facts{.scenario = scenario, .costUse = use, .report = report};
  facts.spawnZoneIds = BuildSpawnZoneIds(*map);
  facts.mapObjectUniqueIds = BuildMapObjectUniqueIds(*map);
  for (const DungObject& object : map->savingObjects) facts.objectTemplates.insert(object.path);
  for (const DungMob& creature : map->savingMobs)
    facts.mapCreatureIds.insert(creature.scenarioMapCreatureId);
  // This adds to sets filled above, so it has to stay after them: assigning mapObjectUniqueIds
  // later would discard the ids of objects that actions spawn.
  addNamesGivenByActions(facts);
  facts.producerGroupKeys = QD_ScenarioCreatureGroupQueries::CollectProducerGroupKeys(*map);
  facts.globalVars = BuildVariableMap(scenario.variables, "Global", report);
  ValidateDuplicateCustomMenuCallbackIds(scenario, report);
  ValidateDuplicateScenarioObjectIds(*map, report);
  // The label, the local variables and allTriggerIds are still empty at this point, so the check
  // of pools cannot use them.
  ValidateCreatureSpawnPools(facts);
  facts.allTriggerIds = BuildAllTriggerIds(scenario);

  // Holds the ids of the triggers already visited, because allTriggerIds contains the current one
  // too. insert() reports false for a known id, so with the ids a, b, a only the third trigger is
  // marked as duplicate.
  Ids earlierIds;
  for (std::size_t i = 0; i < scenario.triggers.size() && !report.isFull(); ++i) {
    const auto& trigger = scenario.triggers[i];
    facts.triggerLabel = BuildTriggerLabel(int(i), trigger.get());
    if (trigger)
      validateTrigger(facts, *trigger, !earlierIds.insert(trigger->id).second);
    else
      report.AddError(facts.triggerLabel + " is null.");
  }
  // This goes through all triggers by itself, including those that the loop did not reach because
  // the report was full.
  ValidateDuplicateStartTimerIds(scenario, report);
  return report;
}
