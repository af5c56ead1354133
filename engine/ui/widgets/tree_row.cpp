/*
 * Shows one node of a tree view in a reusable row and turns input into calls to the tree.
 * SetData() binds the row to a node and must come before node() is used. Clicks, keys and drags go
 * to the TreeView, which changes nodes or selection and updates the rows. During a drag, it asks
 * the TreeDropSupport under the pointer whether it accepts the node, and calls Drop() on release;
 * both use placeOf() to choose between onto, before and after.
 */
#include "engine/ui/widgets/tree_row.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/recycling_list.h"
#include "engine/ui/widgets/tree_view.h"

COMPONENT(engine::TreeRow, title, icon, expander, body, back, foreground, selectedForeground,
          background, overBackground, selectedBackground)
COMPONENT(engine::TreeDropSupport, dropIndicator, autoDropPosition, receiveNodes, reorderArea)

namespace engine {

// --- What it shows ---

TreeView& TreeRow::tree() const { return *object().getInParents<TreeView>(); }

void TreeRow::SetData(TreeNode& node, int depth) {
  node_ = node.shared_from_this();
  const TreeView& tree = this->tree();
  indent_ = tree.nests ? float(depth) * tree.indentation : 0;
  if (body) {
    // The left edge is stored only once, since the row is reused and indents would add up. A body
    // from 0 to 200 with an indent of 36 gets its centre at 118 and a width of 164, so its right
    // edge stays at 200.
    if (!std::exchange(isIndented_, true)) bodyLeft_ = body->anchored.x - body->size.x / 2;
    const float right = body->anchored.x + body->size.x / 2;
    const float left = bodyLeft_ + indent_;
    body->anchored.x = (left + right) / 2;
    body->size.x = right - left;
  }
  if (expander) {
    expander->object().setActive(tree.nests && !node.children().empty());
    expander->object().localAngle(node.isExpanded ? -90.f : 0.f);
  }
  if (icon) {
    icon->object().setActive(bool(node.icon));
    icon->picture = node.icon;
  }
  UpdateName();
  showColours();
}

void TreeRow::UpdateName() {
  if (title) title->text(node_->name);
}

void TreeRow::GraphicsColoring(Colour foreground, Colour background, float /*fadeDuration*/) {
  if (title) title->colour = foreground;
  if (back) back->colour = background;
}

void TreeRow::showColours() {
  if (!node_) return;
  const bool isChosen = tree().isSelected(*node_);
  GraphicsColoring(isChosen ? selectedForeground : foreground,
                   isChosen ? selectedBackground
                   : over_  ? overBackground
                            : background,
                   0);
}

// --- What players do with it ---

void TreeRow::submitted() {
  if (!node_ || !isUsable()) return;
  tree().choose(*node_);
}

// Right opens the row, or moves into it if it is open. Left closes it, or moves to its parent.
bool TreeRow::steered(Int2 direction) {
  if (direction.x == 0 || !node_ || !tree().nests) return false;
  TreeView& tree = this->tree();
  const bool opens = direction.x > 0, isOpen = node_->isExpanded && !node_->children().empty();
  if (opens != isOpen && !node_->children().empty()) {
    tree.toggle(*node_);
    return true;
  }
  // Right ends with false here. Left looks for the parent; for a node at the top that is the root,
  // which has no row, so the result is false, too.
  TreeNode* next = opens ? nullptr : node_->parent();
  const int index = next ? tree.indexOf(*next) : -1;
  if (index < 0) return false;
  // The parent may be out of view. show() gives it a row, which rowOf() then finds.
  tree.list().show(index);
  selection::set(&tree.rowOf(*next)->object());
  return true;
}

void TreeRow::pointerEntered(const PointerEvent& event) {
  Control::pointerEntered(event);
  showColours();
}
void TreeRow::pointerLeft(const PointerEvent& event) {
  Control::pointerLeft(event);
  showColours();
}

bool TreeRow::pointerPressed(const PointerEvent& event) {
  // dragBegan() measures from here how long a finger has rested.
  pressedAt_ = time::unscaledNow();
  Control::pointerPressed(event);
  return true;
}

bool TreeRow::pointerClicked(const PointerEvent& event) {
  if (!node_ || !isUsable()) return true;
  // toggle() and event handlers can fill this row with another node, so the clicked one is held
  // here.
  const TreeNode::Pointer node = node_;
  TreeView& tree = this->tree();
  const bool isExpander = expander && expander->object().isActive() && event.button == 0 &&
                          expander->get<RectTransform>()->contains(event.position);
  if (isExpander) {
    tree.toggle(*node);
    return true;
  }
  // A handler of onSelected may destroy the tree, so this is checked before onClicked.
  const Ref<TreeView> still(&tree);
  if (event.button == 0) tree.choose(*node);
  if (still) still->onClicked(*node, event);
  return true;
}

// A finger scrolls the list, unless it was held on the row for a while.
bool TreeRow::dragBegan(const PointerEvent& event) {
  constexpr double rest = 0.35;  // seconds
  if (event.button != 0 || !node_ || !object().get<TreeDropSupport>()) return false;
  if (event.fromTouch && time::unscaledNow() - pressedAt_ < rest) return false;
  tree().beginDrag(*this, event);
  return true;
}
void TreeRow::dragged(const PointerEvent& event) { tree().drag(event); }
void TreeRow::dragEnded(const PointerEvent& event) { tree().endDrag(event); }

// --- Drops ---

TreeRow& TreeDropSupport::row() const { return *get<TreeRow>(); }
TreeView& TreeDropSupport::tree() const { return row().tree(); }

TreeDropSupport::Place TreeDropSupport::placeOf(const PointerEvent& event) const {
  if (!autoDropPosition) return Place::Onto;
  const Rect rect = get<RectTransform>()->onScreen();
  // 0 at the upper edge, 1 at the lower. In a row 40 high with its top at 500 and a reorderArea of
  // 0.3, a pointer at 490 gives 0.25, so Before; 480 gives 0.5, so Onto; 465 gives 0.875, so
  // After. Without nesting, the edge of 0.5 leaves no room for Onto.
  const float share = (rect.max().y - event.position.y) / std::max(1.f, rect.height);
  const float edge = tree().nests ? reorderArea : 0.5f;
  return share < edge ? Place::Before : share >= 1 - edge ? Place::After : Place::Onto;
}

bool TreeDropSupport::CanReceiveDrop(TreeNode& data, const PointerEvent& eventData) {
  const Place place = placeOf(eventData);
  TreeNode& node = row().node();
  // The node that would receive the data. Since isBelow() includes the node itself, nothing can be
  // dropped into itself or its own descendants, for which TreeNode::insert() would throw.
  const TreeNode* parent = place == Place::Onto ? &node : node.parent();
  if (!row().isUsable() || !receiveNodes || &data == &node || !parent || parent->isBelow(data)) {
    hideDropIndicator();
    cancelHold();
    return false;
  }
  if (place == Place::Onto)
    hideDropIndicator();
  else
    ShowDropIndicator(tree().indexOf(node) + (place == Place::After ? 1 : 0));
  // Runs for each accepted position, but only the first call starts the timer.
  hold();
  return true;
}

void TreeDropSupport::Drop(TreeNode& data, const PointerEvent& eventData) {
  const Place place = placeOf(eventData);
  TreeNode& node = row().node();
  if (place == Place::Onto) {
    // Opened before the move, because move() refreshes the rows and the new child should get one.
    node.isExpanded = true;
    return tree().move(data, node, int(node.children().size()));
  }
  if (node.parent())
    tree().move(data, *node.parent(), node.index() + (place == Place::After ? 1 : 0));
}

Ref<RectTransform> TreeDropSupport::indicator() const {
  if (dropIndicator) return dropIndicator;
  const Ref<SceneObject> line = tree().object().child("dropIndicator");
  return line ? line->get<RectTransform>() : Ref<RectTransform>();
}

void TreeDropSupport::ShowDropIndicator(int index) {
  const Ref<RectTransform> line = indicator();
  if (!line) return;
  const Rect rect = get<RectTransform>()->onScreen();
  const int own = tree().indexOf(row().node());
  const float scale = object().worldScale().y;
  // Screen y points up. For row 4 with its top at 500, a height of 40 and a spacing of 4, index 4
  // gives 500 and index 5 gives 456.
  const float y =
      rect.max().y - float(index - own) * (rect.height + tree().list().spacing.y * scale);
  line->object().setActive(true);
  // Half an indent further right and a whole indent narrower, the line still ends at the row's
  // right edge.
  line->object().position({rect.centre().x + row().indent() * scale / 2, y});
  line->realWidth(rect.width / scale - row().indent());
}

void TreeDropSupport::hideDropIndicator() {
  if (const Ref<RectTransform> line = indicator()) line->object().setActive(false);
}

void TreeDropSupport::hold() {
  if (std::exchange(holds_, true)) return;
  const auto open = [this] {
    TreeNode& node = row().node();
    if (holds_ && !node.isExpanded && !node.children().empty()) tree().toggle(node);
  };
  later("hold", tree().expandDelay, open, Clock::Real);
}

void TreeDropSupport::cancelHold() {
  holds_ = false;
  cancel("hold");
}

// Otherwise the timer could open a node through a row that is out of use or shows another one by
// then.
void TreeDropSupport::disabled() { cancelHold(); }

}  // namespace engine
