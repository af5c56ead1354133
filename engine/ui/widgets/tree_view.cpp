/*
 * Flattens the tree into shown_, one node for each row, and has the recycling list on the same
 * object display it. refresh() rebuilds shown_ and reloads the list, which calls fillRow() through
 * onFill for the rows it needs. The selection refers to nodes, not rows, so it survives scrolling
 * and refreshing. A drag runs from beginDrag() through drag(), which frame() repeats while the
 * pointer rests, to endDrag(); dragged_ tells whether one is going on.
 */
#include "engine/ui/widgets/tree_view.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/widgets/recycling_list.h"
#include "engine/ui/widgets/tree_row.h"

COMPONENT(engine::TreeView, nests, repeats, indentation, expandDelay, onSelected, onClicked,
          onDropped, onToggled)

namespace engine {

namespace {

void collect(const TreeNode& parent, std::vector<TreeNode::Pointer>& rows) {
  for (const TreeNode::Pointer& node : parent.children()) {
    if (!node->isVisible) continue;
    rows.push_back(node);
    if (node->isExpanded) collect(*node, rows);
  }
}

}  // namespace

RecyclingList& TreeView::list() const { return *get<RecyclingList>(); }

void TreeView::created() { refresh(); }

void TreeView::root(TreeNode::Pointer nodes) {
  root_ = std::move(nodes);
  refresh();
}

void TreeView::refresh() {
  shown_.clear();
  collect(*root_, shown_);
  RecyclingList& rows = list();
  // Without the removal, each refresh would add one more handler and rows would be filled several
  // times.
  rows.onFill.removeAll(this);
  rows.onFill.add(this, &TreeView::fillRow);
  rows.reload(int(shown_.size()));
}

void TreeView::fillRow(SceneObject& row, int index) {
  TreeNode& node = *shown_[std::size_t(index)];
  // Nodes directly below the root have depth 1 and are not indented.
  row.get<TreeRow>()->SetData(node, node.depth() - 1);
}

int TreeView::indexOf(const TreeNode& node) const {
  const auto isIt = [&](const TreeNode::Pointer& shown) { return shown.get() == &node; };
  const auto place = std::ranges::find_if(shown_, isIt);
  return place == shown_.end() ? -1 : int(place - shown_.begin());
}

Ref<TreeRow> TreeView::rowOf(const TreeNode& node) const {
  // A node without a row has index -1, for which rowAt() finds nothing.
  const Ref<SceneObject> row = list().rowAt(indexOf(node));
  return row ? row->get<TreeRow>() : Ref<TreeRow>();
}

// --- Selection ---

std::vector<TreeNode::Pointer> TreeView::selected() const {
  std::vector<TreeNode::Pointer> all;
  // The pointers are weak: a node that no longer exists drops out of the selection.
  for (const auto& node : selected_)
    if (TreeNode::Pointer lives = node.lock()) all.push_back(std::move(lives));
  return all;
}

bool TreeView::isSelected(const TreeNode& node) const {
  return std::ranges::any_of(selected_, [&](const auto& s) { return s.lock().get() == &node; });
}

void TreeView::select(const std::vector<TreeNode*>& nodes) {
  selected_.clear();
  for (TreeNode* node : nodes) selected_.push_back(node->weak_from_this());
  // Only existing rows need this; others get their colours in SetData().
  for (const Ref<SceneObject>& row : list().rows()) row->get<TreeRow>()->showColours();
}

void TreeView::choose(TreeNode& node) {
  if (isSelected(node) && !repeats) return;
  select(node);
  onSelected(node);
}

void TreeView::show(const TreeNode& node) {
  for (TreeNode* above = node.parent(); above; above = above->parent()) above->isExpanded = true;
  refresh();
  if (const int index = indexOf(node); index >= 0) list().show(index);
}

void TreeView::toggle(TreeNode& node) {
  node.isExpanded = !node.isExpanded;
  refresh();
  onToggled(node);
}

// --- Moving ---

void TreeView::move(TreeNode& node, TreeNode& parent, int index) {
  if (!node.parent()) return;
  // Noted before insert(), which takes the node from its old parent.
  const Drop drop{node.shared_from_this(), node.parent()->shared_from_this(), node.index()};
  // insert() does not count the node itself: to drop A after C in A, B, C, D, index 3 becomes 2,
  // which gives B, C, A, D.
  if (drop.previousParent.get() == &parent && drop.previousIndex < index) --index;
  parent.insert(index, drop.node);
  refresh();
  onDropped(drop);
}

void TreeView::beginDrag(TreeRow& row, const PointerEvent& event) {
  dragged_ = row.node().shared_from_this();
  const Vec2 size = row.get<RectTransform>()->realSize();
  ghost_ = spawn(list().rowTemplate, Ref(&object()));
  // drag() uses the ghost whenever dragged_ is set, so dragged_ must not stay set without one.
  if (!ghost_) return stopDrag();
  ghost_->get<RectTransform>()->size = {std::min(size.x, 260.f), size.y};
  ghost_->get<RectTransform>()->fromUpperLeft({0, 0});
  ghost_->get<TreeRow>()->SetData(*dragged_, 0);
  ghost_->get<TreeRow>()->setEnabled(false);
  ghost_->add<Canvas>().order = 29000;
  CanvasGroup& group = ghost_->add<CanvasGroup>();
  group.alpha = 0.75f;
  // Lets pointer::objectAt() find the row below the ghost rather than the ghost.
  group.blocksPointer = false;
  drag(event);
}

void TreeView::drag(const PointerEvent& event) {
  if (!dragged_) return;
  pointer_ = event;
  const Vec2 beside = Vec2{14, -14} * object().worldScale().x;
  const Vec2 half = ghost_->get<RectTransform>()->onScreen().size() / 2;
  // Puts the ghost's upper left corner 14 units to the right of the pointer and 14 below: at scale
  // 1, a ghost of 200 by 40 with the pointer at (300, 400) gets its centre at (414, 366).
  ghost_->position(event.position + beside + Vec2{half.x, -half.y});
  const Ref<SceneObject> under = pointer::objectAt(event.position);
  const auto target = under ? under->getInParents<TreeDropSupport>() : Ref<TreeDropSupport>();
  // The row that was left must drop its timer and its line before another one takes over.
  if (below_ && below_ != target) {
    below_->cancelHold();
    below_->hideDropIndicator();
  }
  below_ = target && &target->tree() == this && target->CanReceiveDrop(*dragged_, event)
               ? target
               : Ref<TreeDropSupport>();
}

void TreeView::endDrag(const PointerEvent& event) {
  drag(event);
  const TreeNode::Pointer dragged = dragged_;
  const Ref<TreeDropSupport> target = below_;
  // Ends the drag before Drop(), which refreshes the rows and raises onDropped, so handlers find
  // no drag going on. stopDrag() clears both members, hence the copies.
  stopDrag();
  if (dragged && target) target->Drop(*dragged, event);
}

void TreeView::stopDrag() {
  if (below_) {
    below_->cancelHold();
    below_->hideDropIndicator();
  }
  if (ghost_) destroy(ghost_);
  ghost_ = {};
  below_ = {};
  dragged_ = {};
}

void TreeView::disabled() { stopDrag(); }

void TreeView::frame() {
  if (input::keyPressed("Menu")) pressMenuKey();
  if (!dragged_) return;
  scrollAtEdge();
  drag(pointer_);  // the rows below it may have moved
}

// The menu key acts like a right click on the selected row.
void TreeView::pressMenuKey() {
  const Ref<SceneObject> selected = selection::get();
  // Each tree checks the key, so only one that contains the selection may react.
  const Ref<TreeRow> row =
      selected && selected->isBelow(object()) ? selected->get<TreeRow>() : Ref<TreeRow>();
  if (!row) return;
  PointerEvent event;
  event.position = selected->get<RectTransform>()->onScreen().centre();
  event.button = 1;
  selection::reveal();
  onClicked(row->node(), event);
}

// Holding a dragged row near an edge scrolls the list.
void TreeView::scrollAtEdge() {
  constexpr float edge = 24, speed = 360;  // units, and units a second
  ScrollView& view = *list().view();
  const Rect seen = view.viewport->onScreen();
  const float scale = object().worldScale().y;
  // Positive from 24 units above the lower edge downwards: at scale 1, with the edge at 100 and
  // the pointer at 110, it is 14. The speed does not depend on this distance: a frame of 0.05
  // seconds scrolls by 18 units.
  const float below = (seen.y + edge * scale - pointer_.position.y) / scale;
  const float above = (pointer_.position.y - seen.max().y + edge * scale) / scale;
  if (below > 0 || above > 0)
    list().scrollBy((below > 0 ? 1.f : -1.f) * speed * time::unscaledDelta());
}

}  // namespace engine
