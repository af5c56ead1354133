#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets/tree_node.h"

namespace engine {

class RecyclingList;
class TreeDropSupport;
class TreeRow;

// Shows nodes as rows that can be opened and closed, using the recycling list on its object.
// Without `nests`, it is a plain list or, with several columns, a palette. The rows are copies of a
// template with a TreeRow. If it also has a TreeDropSupport, they can be dragged.
class TreeView : public Component {
 public:
  struct Drop {
    TreeNode::Pointer node;  // already moved
    TreeNode::Pointer previousParent;
    int previousIndex = 0;
  };

  bool nests = true;
  bool repeats = false;      // pressing the selected row raises onSelected again
  float indentation = 18;    // for each level
  float expandDelay = 0.6f;  // seconds until a dragged row opens a closed one

  // Call refresh() after changing the nodes. The selection and scroll position are kept.
  TreeNode& root() { return *root_; }
  void root(TreeNode::Pointer nodes);
  void refresh();
  const std::vector<TreeNode::Pointer>& shown() const { return shown_; }  // one for each row
  int indexOf(const TreeNode& node) const;                                // of its row, or -1
  Ref<TreeRow> rowOf(const TreeNode& node) const;                         // empty: not visible

  // Only raised by the player: by pressing a row that is not selected, by Enter or by A.
  Event<TreeNode&> onSelected;
  Event<TreeNode&, const PointerEvent&> onClicked;  // any button; the menu key counts as right
  Event<const Drop&> onDropped;                     // after the node was moved
  Event<TreeNode&> onToggled;                       // by the player

  // Selecting by code raises no events.
  std::vector<TreeNode::Pointer> selected() const;
  bool isSelected(const TreeNode& node) const;
  void select(const std::vector<TreeNode*>& nodes);
  void select(TreeNode& node) { select(std::vector{&node}); }
  void deselect() { select(std::vector<TreeNode*>{}); }
  void show(const TreeNode& node);  // opens its parents and scrolls there

  void toggle(TreeNode& node);
  // Moves a node like a drop, and raises onDropped.
  void move(TreeNode& node, TreeNode& parent, int index);

  void created() override;
  void frame() override;
  void disabled() override;

 private:
  friend class TreeRow;
  friend class TreeDropSupport;

  RecyclingList& list() const;
  void fillRow(SceneObject& row, int index);
  void choose(TreeNode& node);
  void beginDrag(TreeRow& row, const PointerEvent& event);
  void drag(const PointerEvent& event);
  void endDrag(const PointerEvent& event);
  void stopDrag();
  void scrollAtEdge();
  void pressMenuKey();

  TreeNode::Pointer root_ = TreeNode::make("");
  std::vector<TreeNode::Pointer> shown_;
  std::vector<std::weak_ptr<TreeNode>> selected_;

  // While a row is dragged
  TreeNode::Pointer dragged_;
  Ref<SceneObject> ghost_;      // follows the pointer
  Ref<TreeDropSupport> below_;  // the row that would accept it
  PointerEvent pointer_;        // last known state
};

}  // namespace engine
