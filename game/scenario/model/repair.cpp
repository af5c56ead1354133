// QD_ScenarioData: repairs of loaded scenarios.
#include <map>
#include <set>

#include "engine/core/log.h"
#include "engine/storage/json_values.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/records.h"

namespace json = engine::json;

namespace {

using Tree = QD_List<QD_ScenarioTreeNode>;
using Triggers = QD_List<QD_TriggerData>;
using ConditionRepair = void (QD_ConditionData::*)();

// Moves the reader to the value of the member. Returns false if there is none.
bool enterMember(json::Reader& in, std::string_view wanted) {
  // On success the reader stands before the wanted value with the object still open, so calls can
  // be chained to go deeper. Values of other members are skipped. If a name occurs twice, the
  // first one is taken.
  if (in.peek() != json::Token::Object) return false;
  in.beginObject();
  for (std::string_view name; in.member(name); in.skip())
    if (name == wanted) return true;
  return false;
}

// Reads a list of the scenario from a map file. Returns an empty list if that fails.
template <class List>
List readScenarioList(std::string_view fullMapJson, std::string_view member,
                      const std::string& operation) {
  if (fullMapJson.empty()) return {};
  try {
    // The second reader stops in the middle of the document. This first pass goes over the whole
    // text, so that an error behind the wanted list is found too and nothing is taken from a
    // broken file.
    json::Reader whole(fullMapJson);
    whole.skip();
    whole.finish();
    json::Reader in(fullMapJson);
    List list;
    // The order matters, as each step moves the same reader one level deeper. A missing member or
    // a value of another type gives an empty list without a warning.
    if (enterMember(in, "payload") && enterMember(in, "scenario") && enterMember(in, member) &&
        in.peek() == json::Token::List)
      json::ValueReader(in, json::ValueReader::Form::Map).value(engine::valueType<List>(), &list);
    return list;
  } catch (const json::Error& error) {
    // A list that was read only in part is dropped, so callers never get half of it.
    engine::log::warning("[QD_ScenarioData] " + operation + ": " + error.what());
    return {};
  }
}

// Folders at all depths count: a folder that holds another folder and a trigger gives 2.
int CountFoldersRecursive(const Tree& tree) {
  int count = 0;
  for (const auto& node : tree)
    if (node) count += node->isFolder + CountFoldersRecursive(node->children);
  return count;
}

// Nodes that point to a trigger which does not exist are not counted, but two nodes for the same
// trigger count twice.
int CountKnownTriggerRefsRecursive(const Tree& tree, const std::multiset<std::string>& known) {
  int count = 0;
  for (const auto& node : tree) {
    if (!node) continue;
    if (!node->isFolder && known.contains(node->triggerId)) ++count;
    count += CountKnownTriggerRefsRecursive(node->children, known);
  }
  return count;
}

// A multiset keeps duplicates, which lets a caller see whether an id is unique. Empty ids are left
// out and so are never found.
std::multiset<std::string> idsOf(const Triggers& triggers) {
  std::multiset<std::string> ids;
  for (const auto& trigger : triggers)
    if (trigger && !trigger->id.empty()) ids.insert(trigger->id);
  return ids;
}

// Folders decide first, then references to existing triggers. With 2 folders in each tree, 5
// references beat 4, while 4 against 4 keeps the current tree. A current tree without folders
// loses to any candidate that is not empty.
bool PreferRicherEventTree(const Tree& candidate, const Tree& current, const Triggers& triggers) {
  if (candidate.empty()) return false;
  const int offered = CountFoldersRecursive(candidate), held = CountFoldersRecursive(current);
  if (offered > held || held == 0) return true;
  const std::multiset<std::string> known = idsOf(triggers);
  return offered == held && CountKnownTriggerRefsRecursive(candidate, known) >
                                CountKnownTriggerRefsRecursive(current, known);
}

void repairConditions(const QD_List<QD_ConditionData>& conditions, ConditionRepair repair) {
  for (const auto& condition : conditions)
    if (condition) (*condition.*repair)();
}

// Conditions are repaired whatever the node's kind, so those in fields it does not use are covered
// as well.
void repairConditions(const QD_List<QD_ActionNode>& roots, ConditionRepair repair) {
  forEachFlowNode(roots, [&](QD_ActionNode& node) {
    repairConditions(node.ifConditions, repair);
    repairConditions(node.loopWhileConditions, repair);
  });
}

void repairConditions(const QD_TriggerData& trigger, ConditionRepair repair) {
  repairConditions(trigger.conditions, repair);
  repairConditions(trigger.actionFlowRoots, repair);
}

// Only writes to the log; the flow stays as deep as it is.
void warnOfDeepNesting(const QD_TriggerData& trigger) {
  if (!QD_ActionFlowQueries::FlowExceedsMaxNesting(trigger.actionFlowRoots)) return;
  const int depth =
      QD_ActionFlowQueries::GetMaxCompositeAncestorsAlongAnyBranch(trigger.actionFlowRoots);
  engine::log::warning(
      "[QD_TriggerData] Trigger '" + (trigger.title.empty() ? "<no-title>" : trigger.title) +
      "' (id=" + trigger.id + ") has action-flow nesting depth " + std::to_string(depth) +
      " which exceeds the configured limit " +
      std::to_string(QD_ActionFlowLimits::MaxCompositeAncestorDepth) +
      ". The trigger may not be editable/executable as intended until simplified.");
}

}  // namespace

// Flows are taken from the file before flows and conditions are repaired, so the adopted ones are
// repaired too. Nesting is measured last, on the flows that are finally kept.
void QD_ScenarioData::RepairAfterLoading(std::string_view fullMapJson) {
  EnsureMapSettings();
  TryPreferEventTreeFromJsonRoot(fullMapJson, *this);
  TryPreferActionFlowRootsFromJsonRoot(fullMapJson, *this);
  RepairAllTriggerActionFlowRoots(*this);
  EnsureEngineYamlBlobsMatchScenarioRuntimeFields();
  for (const auto& trigger : triggers)
    if (trigger) warnOfDeepNesting(*trigger);
}

void QD_ScenarioData::EnsureEngineYamlBlobsMatchScenarioRuntimeFields() {
  for (const auto& trigger : triggers) {
    if (!trigger) continue;
    RepairAmbiguousAlwaysTrueConditionTypesInTrigger(*trigger);
    RepairCreaturePropertiesCompareValuesInTrigger(*trigger);
  }
}

void QD_ScenarioData::TryPreferEventTreeFromJsonRoot(std::string_view fullMapJson,
                                                     QD_ScenarioData& scenario) {
  Tree candidate =
      readScenarioList<Tree>(fullMapJson, "eventTree", "TryPreferEventTreeFromJsonRoot");
  if (candidate.empty()) return;
  // Both trees are repaired before they are compared, because folders are counted by their flag. A
  // folder without the flag would otherwise not count.
  RepairEventTreeFolderSemantics(candidate);
  RepairEventTreeFolderSemantics(scenario.eventTree);
  if (PreferRicherEventTree(candidate, scenario.eventTree, scenario.triggers))
    scenario.eventTree = std::move(candidate);
}

// Triggers are matched by id. If the file has several with the same id, the last one is used.
void QD_ScenarioData::TryPreferActionFlowRootsFromJsonRoot(std::string_view fullMapJson,
                                                           QD_ScenarioData& scenario) {
  std::map<std::string, std::shared_ptr<QD_TriggerData>> parsed;
  for (const auto& trigger :
       readScenarioList<Triggers>(fullMapJson, "triggers", "TryPreferActionFlowRootsFromJsonRoot"))
    if (trigger) parsed[trigger->id] = trigger;

  // Skipped for triggers with the same id, because one would get the other's actions.
  const std::multiset<std::string> ids = idsOf(scenario.triggers);
  for (const auto& trigger : scenario.triggers) {
    if (!trigger || !parsed.contains(trigger->id)) continue;
    const auto [first, last] = ids.equal_range(trigger->id);
    // An empty id is not in the set, which gives an empty range. That must be tested first, since
    // std::next may not step past the end.
    if (first == last || std::next(first) != last) continue;
    QD_List<QD_ActionNode>& roots = parsed[trigger->id]->actionFlowRoots;
    QD_ActionFlowRepair::RepairRootsInPlace(roots);
    // The file's flow must have more nodes: 5 replace 3, but with 5 on both sides the loaded flow
    // stays. Moving the roots out is fine because no other trigger has this id.
    if (QD_ActionFlowRepair::CountOperationalNodes(trigger->actionFlowRoots) <
        QD_ActionFlowRepair::CountOperationalNodes(roots))
      trigger->actionFlowRoots = std::move(roots);
  }
}

void QD_ScenarioData::RepairAllTriggerActionFlowRoots(QD_ScenarioData& scenario) {
  for (const auto& trigger : scenario.triggers)
    if (trigger) QD_ActionFlowRepair::RepairRootsInPlace(trigger->actionFlowRoots);
}

void QD_ScenarioData::RepairEventTreeFolderSemantics(Tree& roots) {
  for (const auto& node : roots) {
    if (!node) continue;
    // The flag is only ever set, never cleared. A node without children keeps the flag it has,
    // even if it has no trigger id.
    if (!node->children.empty() && node->triggerId.empty()) node->isFolder = true;
    RepairEventTreeFolderSemantics(node->children);
  }
}

// Covers the trigger's own conditions and those inside its flow.
void QD_ScenarioData::RepairAmbiguousAlwaysTrueConditionTypesInTrigger(QD_TriggerData& trigger) {
  repairConditions(trigger, &QD_ConditionData::RepairAmbiguousAlwaysTrueConditionType);
}

// For a flow on its own, without the conditions of the trigger that owns it.
void QD_ScenarioData::RepairAmbiguousAlwaysTrueInActionFlowRoots(QD_List<QD_ActionNode>& roots) {
  repairConditions(roots, &QD_ConditionData::RepairAmbiguousAlwaysTrueConditionType);
}

void QD_ScenarioData::RepairCreaturePropertiesCompareValuesInTrigger(QD_TriggerData& trigger) {
  repairConditions(trigger, &QD_ConditionData::RepairCreaturePropertiesCompareStaleCompareValue);
}
