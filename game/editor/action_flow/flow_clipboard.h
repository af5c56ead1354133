#pragma once

#include <optional>

#include "game/scenario/model/forward.h"

// The clipboard for flows. It stores text, so that each paste creates new records. All maps share
// it until the program ends. Pasted nodes have the ids of the originals until the flow is repaired.

// A node with everything inside it.
struct InEditor_ScenarioFlowClipboard {
  using Node = std::shared_ptr<QD_ActionNode>;

  static bool HasContent();
  static void CopyFrom(const Node& node);  // null: clears the clipboard
  static Node PasteFreshSubtree();         // null if the clipboard is empty or invalid
  static void Clear() { CopyFrom(nullptr); }
};

// A branch of a Switch: a case with its value, or the actions of Default.
struct InEditor_ScenarioFlowSwitchCaseClipboard {
  enum class ClipboardKind : int { None, CaseBlock, DefaultBranch };
  using Case = std::shared_ptr<QD_SwitchCaseBlock>;
  using Nodes = QD_List<QD_ActionNode>;

  static bool HasContent();
  static bool IsDefaultBranchCopy();
  static void CopyCaseBlock(const Case& block);  // null: clears the clipboard
  static void CopyDefaultBranch(const Nodes& children);
  // Return nothing if the clipboard contains the other kind or is invalid.
  static Case PasteFreshCaseBlock();
  static std::optional<Nodes> PasteFreshDefaultChildren();
  static void Clear() { CopyCaseBlock(nullptr); }
};
