#pragma once

#include <string>
#include <string_view>

#include "game/scenario/model/forward.h"

// Flows as text, for the clipboard and undo. Flows are repaired after reading. Invalid text causes
// a warning and gives an empty list or null. Copies keep their ids until they join the same flow.
struct QD_ActionFlowSerialization {
  using Nodes = QD_List<QD_ActionNode>;
  using Case = std::shared_ptr<QD_SwitchCaseBlock>;

  static std::string SerializeRoots(const Nodes& roots);
  static Nodes DeserializeRoots(std::string_view json);
  // An invalid text leaves `roots` unchanged.
  static bool TryDeserializeRoots(std::string_view json, Nodes& roots);
  static Nodes CloneRoots(const Nodes& roots);
  static std::shared_ptr<QD_ActionNode> CloneSubtree(const std::shared_ptr<QD_ActionNode>& node);

  static std::string SerializeSwitchCaseBlockForClipboard(const Case& block);
  static Case DeserializeSwitchCaseBlockFromClipboard(std::string_view json);
  static Case CloneSwitchCaseBlock(const Case& block);

  static void RemoveReferenceCyclesInPlace(Nodes& roots);
};
