/*
 * Decides where a dragged row of a flow tree may land, and carries out the drops that append to a
 * case of a Switch. Support first asks Rules to resolve the place under the pointer into a slot,
 * an index and a line position; if that works, it shows the line or moves the node itself. All
 * other drops go to TreeDropSupport, whose consent while hovering is then narrowed by
 * AllowTreeReorderDrop. Drop resolves again instead of keeping the hover result, so both steps
 * must use the same rules.
 */
#include "game/editor/action_flow/drag_rules.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/widgets/tree_view.h"

COMPONENT(QD_ActionFlowTreeNodeDropSupport)

using Rules = QD_ActionFlowDragRules;
using Support = QD_ActionFlowTreeNodeDropSupport;
using engine::TreeNode;
using Kind = QD_ActionFlowTreeRowKind;
using Place = Rules::Place;

namespace {

const Rules::Tag* tagOf(const TreeNode& row) { return row.tagAs<Rules::Tag>(); }

bool isSlot(const TreeNode& row) {
  const auto* tag = tagOf(row);
  return tag && Rules::IsStructuralSlotKind(tag->rowKind);
}

// A row without a tag or without a flowNode fails for both values of leaf, so IsLeafFlowRow and
// IsCompositeFlowHeadline can both be false for the same row.
bool isNodeOf(const Rules::Tag* tag, bool leaf) {
  return tag && tag->rowKind == Kind::FlowActionNode && tag->flowNode &&
         (tag->flowNode->kind == QD_ActionNodeKind::Leaf) == leaf;
}

// Returns the number of visible rows for a node and everything below it.
int heightOf(const TreeNode& row) {
  // A hidden row hides its whole subtree and counts 0, and a collapsed one counts 1. An expanded
  // row with two collapsed children counts 1 + 1 + 1 = 3.
  int rows = row.isVisible ? 1 : 0;
  if (row.isVisible && row.isExpanded)
    for (const auto& child : row.children()) rows += heightOf(*child);
  return rows;
}

// Returns the row's index among all visible rows of the tree.
int flatIndexOf(const TreeNode& row) {
  const TreeNode* parent = row.parent();
  if (!parent) return -1;  // the root has no row
  // The first child is directly below its parent, and each earlier sibling pushes the row down by
  // its full height. Under the root (-1), a third child after siblings of heights 3 and 1 gets 0 +
  // 3 + 1 = 4.
  int index = flatIndexOf(*parent) + 1;
  for (int i = 0; i < row.index(); ++i) index += heightOf(*parent->children()[std::size_t(i)]);
  return index;
}

}  // namespace

// --- Rules ---

bool Rules::IsStructuralSlotKind(QD_ActionFlowTreeRowKind rowKind) {
  return rowKind != Kind::FlowActionNode;
}

bool Rules::IsCompositeFlowHeadline(const Tag* tag) { return isNodeOf(tag, false); }
bool Rules::IsLeafFlowRow(const Tag* tag) { return isNodeOf(tag, true); }

bool Rules::TryResolveFlowDrop(const Row& dragged, Row& hoverRow, Place rawDropType,
                               QD_ActionFlowResolvedDrop& resolved) {
  resolved = {};
  const Tag* tag = tagOf(hoverRow);
  if (isSlot(dragged) || !tag) return false;
  Row* slot = nullptr;
  // Before Default and after the case above it are the same gap on the screen, so both lead to the
  // same slot.
  if (rawDropType == Place::Before && tag->rowKind == Kind::SwitchDefaultSlot)
    slot = TryGetPreviousSwitchCaseSlot(hoverRow);
  if (rawDropType == Place::After && tag->rowKind == Kind::SwitchCaseSlot) slot = &hoverRow;
  // A slot inside the dragged node is refused, because a Switch dropped into its own case would
  // contain itself.
  return slot && !slot->isBelow(dragged) && TryBuildAppendToSwitchCaseSlotDrop(*slot, resolved);
}

Rules::Row* Rules::TryGetPreviousSwitchCaseSlot(const Row& defaultSlotRow) {
  const int index = defaultSlotRow.index();
  // The first child has no sibling above it, and reading index - 1 would be out of range.
  if (index < 1) return nullptr;
  const auto& above = defaultSlotRow.parent()->children()[std::size_t(index - 1)];
  const Tag* tag = tagOf(*above);
  return tag && tag->rowKind == Kind::SwitchCaseSlot ? above.get() : nullptr;
}

bool Rules::TryBuildAppendToSwitchCaseSlotDrop(Row& caseSlot, QD_ActionFlowResolvedDrop& resolved) {
  const Tag* tag = tagOf(caseSlot);
  if (!tag || tag->rowKind != Kind::SwitchCaseSlot) return false;
  const auto& children = caseSlot.children();
  // The line goes below the last child's row if the children are shown, otherwise below the case.
  // A collapsed case at visible row 4 with three children gives insert index 3 and line index 5.
  const Row& above = caseSlot.isExpanded && !children.empty() ? *children.back() : caseSlot;
  resolved = {&caseSlot, int(children.size()), flatIndexOf(above) + 1};
  return true;
}

bool Rules::AllowTreeReorderDrop(const Row& dragged, const Row& targetDropRow, Place dropType) {
  if (isSlot(dragged)) return false;
  // Slots accept only drops onto them, and nodes only drops before or after them.
  return (dropType == Place::Onto) == isSlot(targetDropRow);
}

// --- Drops on rows ---

bool Support::CanReceiveDrop(TreeNode& data, const engine::PointerEvent& eventData) {
  TreeNode& target = row().node();
  const Place place = placeOf(eventData);
  QD_ActionFlowResolvedDrop resolved;
  // This path does not reach the checks of the base class, so it has to test the row's state and a
  // drop onto itself here.
  if (row().isUsable() && receiveNodes && &data != &target &&
      Rules::TryResolveFlowDrop(data, target, place, resolved)) {
    ShowDropIndicator(resolved.DropIndicatorFlatIndex);
    hold();
    return true;
  }
  if (!TreeDropSupport::CanReceiveDrop(data, eventData)) return false;
  if (Rules::AllowTreeReorderDrop(data, target, place)) return true;
  hideDropIndicator();
  cancelHold();
  return false;
}

void Support::Drop(TreeNode& data, const engine::PointerEvent& eventData) {
  QD_ActionFlowResolvedDrop resolved;
  if (!Rules::TryResolveFlowDrop(data, row().node(), placeOf(eventData), resolved))
    return TreeDropSupport::Drop(data, eventData);
  hideDropIndicator();
  cancelHold();
  ApplyResolvedFlowDrop(data, resolved);
}

void Support::ApplyResolvedFlowDrop(TreeNode& data, const QD_ActionFlowResolvedDrop& resolved) {
  // Expanded so that the moved node is visible in its new place.
  resolved.InsertIntoSlot->isExpanded = true;
  tree().move(data, *resolved.InsertIntoSlot, resolved.InsertIndexInSlot);
}

// Aligns the line with the row above it.
void Support::ShowDropIndicator(int index) {
  TreeDropSupport::ShowDropIndicator(index);
  const auto line = indicator();
  const auto& rows = tree().shown();
  // The row above has index - 1, so index 0 has nothing to align with, while an index equal to the
  // number of rows is valid: the line is then below the last row.
  if (!line || index < 1 || index > int(rows.size())) return;
  const int level = rows[std::size_t(index - 1)]->depth() - 1;
  // How much further the row above is indented than this one. The line is narrowed by all of it
  // and shifted by half, which keeps the right end of a centred line in place: with 40, a width of
  // 300 becomes 260, the centre moves by 20 and the left end by 40.
  const float further = float(level) * tree().indentation - row().indent();
  line->anchored.x += further / 2;
  line->realWidth(line->realSize().x - further);
}
