#pragma once

#include "engine/ui/widgets/tree_row.h"
#include "game/editor/action_flow/flow_rows.h"

// A drop into a Switch that the tree cannot handle by itself: it appends to a case.
struct QD_ActionFlowResolvedDrop {
  engine::TreeNode* InsertIntoSlot = nullptr;
  int InsertIndexInSlot = 0;
  int DropIndicatorFlatIndex = 0;  // the line is above the visible row with this index
};

// Rules for dragging rows of a flow. Only nodes can be moved, not the rows of branches.
struct QD_ActionFlowDragRules {
  using Row = engine::TreeNode;
  using Place = engine::TreeDropSupport::Place;
  using Tag = QD_ActionFlowTreeTag;

  // Handles drops after a case, or before the Default below it. The tree handles all others.
  static bool TryResolveFlowDrop(const Row& dragged, Row& hoverRow, Place rawDropType,
                                 QD_ActionFlowResolvedDrop& resolved);
  static bool AllowTreeReorderDrop(const Row& dragged, const Row& targetDropRow, Place dropType);

  static bool IsStructuralSlotKind(QD_ActionFlowTreeRowKind rowKind);
  static bool IsCompositeFlowHeadline(const Tag* tag);  // an If, Switch or Loop
  static bool IsLeafFlowRow(const Tag* tag);
  static Row* TryGetPreviousSwitchCaseSlot(const Row& defaultSlotRow);  // or null
  static bool TryBuildAppendToSwitchCaseSlotDrop(Row& caseSlot,
                                                 QD_ActionFlowResolvedDrop& resolved);
};

// Drop rules for each row of a flow.
class QD_ActionFlowTreeNodeDropSupport : public engine::TreeDropSupport {
 public:
  bool CanReceiveDrop(engine::TreeNode& data, const engine::PointerEvent& eventData) override;
  void Drop(engine::TreeNode& data, const engine::PointerEvent& eventData) override;
  void ShowDropIndicator(int index) override;

 private:
  void ApplyResolvedFlowDrop(engine::TreeNode& data, const QD_ActionFlowResolvedDrop& resolved);
};
