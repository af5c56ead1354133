#pragma once

#include <optional>

#include "game/scenario/model/forward.h"

// What an author has copied from a flow: texts, so that every paste makes records of its own. All
// maps share them until the program ends. Ids are those of the originals, until the flow is
// repaired.

// A node with all that is in it.
struct InEditor_ScenarioFlowClipboard {
  using Node = std::shared_ptr<QD_ActionNode>;

  static bool HasContent();
  static void CopyFrom(const Node& node);  // none: clears it
  static Node PasteFreshSubtree();         // none: it is empty, or cannot be read
  static void Clear() { CopyFrom(nullptr); }
};

// A branch of a Switch: a case with its value, or the actions of the default.
struct InEditor_ScenarioFlowSwitchCaseClipboard {
  enum class ClipboardKind : int { None, CaseBlock, DefaultBranch };
  using Case = std::shared_ptr<QD_SwitchCaseBlock>;
  using Nodes = QD_List<QD_ActionNode>;

  static bool HasContent();
  static bool IsDefaultBranchCopy();
  static void CopyCaseBlock(const Case& block);  // none: clears it
  static void CopyDefaultBranch(const Nodes& children);
  // None: it holds the other kind, or cannot be read.
  static Case PasteFreshCaseBlock();
  static std::optional<Nodes> PasteFreshDefaultChildren();
  static void Clear() { CopyCaseBlock(nullptr); }
};
