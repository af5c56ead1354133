#include "game/scenario/actions/flow_copy.h"

#include "engine/core/log.h"
#include "game/foundation/lists.h"
#include "game/maps/file/json.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/records.h"

namespace {

using Node = std::shared_ptr<QD_ActionNode>;
using Nodes = QD_ActionFlowSerialization::Nodes;
using Case = QD_ActionFlowSerialization::Case;
using Path = std::vector<Node>;  // blocks around a list, outermost first

struct QD_ActionFlowRootsSnapshot {
  Nodes roots;
};

struct QD_SwitchCaseBlockSnapshot {
  Case block;
};

}  // namespace

RECORD(QD_ActionFlowRootsSnapshot, roots)
RECORD(QD_SwitchCaseBlockSnapshot, block)

namespace {

void warn(const std::string& text) { engine::log::warning("[QD_ActionFlowSerialization] " + text); }

// Returns all lists, even those not used by the node's kind, because all are saved.
std::vector<Nodes*> allListsOf(QD_ActionNode& node) {
  std::vector<Nodes*> lists = {&node.thenChildren, &node.elseChildren, &node.switchDefaultChildren,
                               &node.loopBody};
  for (const Case& block : node.switchCases)
    if (block) lists.push_back(&block->children);
  return lists;
}

void RemoveReferenceCyclesInList(Nodes& list, Path& path) {
  for (int i = int(list.size()) - 1; i >= 0; --i) {
    // A cycle further down may have led back here and shortened this list.
    if (i >= int(list.size()) || !list[i]) continue;
    if (contains(path, list[i])) {
      warn("Обнаружен цикл ссылок в actionFlowRoots; ветка удалена при восстановлении.");
      list.erase(list.begin() + i);
      continue;
    }
    path.push_back(list[i]);
    for (Nodes* inner : allListsOf(*path.back())) RemoveReferenceCyclesInList(*inner, path);
    path.pop_back();
  }
}

// Needed before saving, which would follow a cycle forever. Actions and conditions stay shared.
Nodes withoutCycles(const Nodes& list, Path path = {}) {
  Nodes copies;
  for (const Node& node : list) {
    if (contains(path, node)) continue;
    copies.push_back(node ? std::make_shared<QD_ActionNode>(*node) : nullptr);
    if (!node) continue;
    for (Case& block : copies.back()->switchCases)
      if (block) block = std::make_shared<QD_SwitchCaseBlock>(*block);
    path.push_back(node);
    for (Nodes* inner : allListsOf(*copies.back())) *inner = withoutCycles(*inner, path);
    path.pop_back();
  }
  return copies;
}

std::string write(const auto& snapshot) {
  return engine::json::saveMap(snapshot, QuarrydeepMapSerialization::SharedDeepGraphSettings);
}

bool read(auto& snapshot, std::string_view text, const std::string& failure) {
  if (text.empty()) return false;
  std::string error;
  if (engine::json::loadMap(snapshot, text, &error)) return true;
  warn(failure + error);
  return false;
}

void repair(Nodes& roots) {
  QD_ActionFlowSerialization::RemoveReferenceCyclesInPlace(roots);
  QD_ActionFlowRepair::RepairRootsInPlace(roots);
  QD_ScenarioData::RepairAmbiguousAlwaysTrueInActionFlowRoots(roots);
}

Case readCase(std::string_view text, const std::string& failure) {
  QD_SwitchCaseBlockSnapshot snapshot;
  if (!read(snapshot, text, failure) || !snapshot.block) return nullptr;
  repair(snapshot.block->children);
  return snapshot.block;
}

}  // namespace

std::string QD_ActionFlowSerialization::SerializeRoots(const Nodes& roots) {
  return write(QD_ActionFlowRootsSnapshot{withoutCycles(roots)});
}

Nodes QD_ActionFlowSerialization::DeserializeRoots(std::string_view json) {
  Nodes roots;
  TryDeserializeRoots(json, roots);
  return roots;
}

bool QD_ActionFlowSerialization::TryDeserializeRoots(std::string_view json, Nodes& roots) {
  QD_ActionFlowRootsSnapshot snapshot;
  if (!read(snapshot, json, "JSON deserialize failed: ")) return false;
  repair(snapshot.roots);
  roots = snapshot.roots;
  return true;
}

Nodes QD_ActionFlowSerialization::CloneRoots(const Nodes& roots) {
  return DeserializeRoots(SerializeRoots(roots));
}

Node QD_ActionFlowSerialization::CloneSubtree(const Node& node) {
  const Nodes copies = CloneRoots({node});
  return copies.empty() ? nullptr : copies.front();
}

std::string QD_ActionFlowSerialization::SerializeSwitchCaseBlockForClipboard(const Case& block) {
  QD_SwitchCaseBlockSnapshot snapshot;
  if (block) {
    snapshot.block = std::make_shared<QD_SwitchCaseBlock>(*block);
    snapshot.block->children = withoutCycles(block->children);
  }
  return write(snapshot);
}

Case QD_ActionFlowSerialization::DeserializeSwitchCaseBlockFromClipboard(std::string_view json) {
  return readCase(json, "DeserializeSwitchCaseBlockFromClipboard failed: ");
}

Case QD_ActionFlowSerialization::CloneSwitchCaseBlock(const Case& block) {
  return readCase(SerializeSwitchCaseBlockForClipboard(block), "CloneSwitchCaseBlock failed: ");
}

void QD_ActionFlowSerialization::RemoveReferenceCyclesInPlace(Nodes& roots) {
  Path path;
  RemoveReferenceCyclesInList(roots, path);
}
