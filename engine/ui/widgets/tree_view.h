#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets/tree_node.h"

namespace engine {

class RecyclingList;
class TreeDropSupport;
class TreeRow;

// Shows nodes as rows that open and close, in the recycling list on its object. Without `nests` it
// is a plain list, or with several columns a palette. Its rows are copies of a template with a
// TreeRow; those that also have a TreeDropSupport can be dragged.
class TreeView : public Component {
 public:
  struct Drop {
    TreeNode::Pointer node;  // at its new place
    TreeNode::Pointer previousParent;
    int previousIndex = 0;
  };

  bool nests = true;
  bool repeats = false;      // a press on the selected row also raises onSelected
  float indentation = 18;    // of each level
  float expandDelay = 0.6f;  // seconds that a dragged row rests on a closed one

  // Whoever changes the nodes calls refresh() then; selection and scrolling stay.
  TreeNode& root() { return *root_; }
  void root(TreeNode::Pointer nodes);
  void refresh();
  const std::vector<TreeNode::Pointer>& shown() const { return shown_; }  // the rows
  int indexOf(const TreeNode& node) const;                                // of its row; -1: none
  Ref<TreeRow> rowOf(const TreeNode& node) const;                         // none: it cannot be seen

  // Raised by players alone: a press on a row that is not selected, Enter, or A.
  Event<TreeNode&> onSelected;
  Event<TreeNode&, const PointerEvent&>
      onClicked;                 // with any button; the menu key is the right one
  Event<const Drop&> onDropped;  // the node has moved already
  Event<TreeNode&> onToggled;    // by the player

  // Code selects in silence.
  std::vector<TreeNode::Pointer> selected() const;
  bool isSelected(const TreeNode& node) const;
  void select(const std::vector<TreeNode*>& nodes);
  void select(TreeNode& node) { select(std::vector{&node}); }
  void deselect() { select(std::vector<TreeNode*>{}); }
  void show(const TreeNode& node);  // opens what holds it, and scrolls there

  void toggle(TreeNode& node);
  // Moves a node as a drop does, and tells of it.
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
  Ref<TreeDropSupport> below_;  // that would take it
  PointerEvent pointer_;        // as it was last
};

}  // namespace engine
