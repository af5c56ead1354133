#pragma once

#include "engine/ui/widgets/tree_row.h"
#include "game/editor/action_flow/flow_rows.h"

// Where a drop into a Switch leads that the tree cannot tell by itself: to the end of a case.
struct QD_ActionFlowResolvedDrop {
  engine::TreeNode* InsertIntoSlot = nullptr;
  int InsertIndexInSlot = 0;
  int DropIndicatorFlatIndex = 0;  // the line lies above the visible row with this index
};

// Which rows of a flow may be dropped where. Nodes move; the rows of branches stay.
struct QD_ActionFlowDragRules {
  using Row = engine::TreeNode;
  using Place = engine::TreeDropSupport::Place;
  using Tag = QD_ActionFlowTreeTag;

  // After a case, or before the default below it. The other drops are the tree's own.
  static bool TryResolveFlowDrop(const Row& dragged, Row& hoverRow, Place rawDropType,
                                 QD_ActionFlowResolvedDrop& resolved);
  static bool AllowTreeReorderDrop(const Row& dragged, const Row& targetDropRow, Place dropType);

  static bool IsStructuralSlotKind(QD_ActionFlowTreeRowKind rowKind);
  static bool IsCompositeFlowHeadline(const Tag* tag);  // an If, a Switch or a Loop
  static bool IsLeafFlowRow(const Tag* tag);
  static Row* TryGetPreviousSwitchCaseSlot(const Row& defaultSlotRow);  // or none
  static bool TryBuildAppendToSwitchCaseSlotDrop(Row& caseSlot,
                                                 QD_ActionFlowResolvedDrop& resolved);
};

// On the rows of a flow.
class QD_ActionFlowTreeNodeDropSupport : public engine::TreeDropSupport {
 public:
  bool CanReceiveDrop(engine::TreeNode& data, const engine::PointerEvent& eventData) override;
  void Drop(engine::TreeNode& data, const engine::PointerEvent& eventData) override;
  void ShowDropIndicator(int index) override;

 private:
  void ApplyResolvedFlowDrop(engine::TreeNode& data, const QD_ActionFlowResolvedDrop& resolved);
};
