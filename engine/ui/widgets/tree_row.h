#pragma once

#include "engine/ui/control.h"
#include "engine/ui/widgets/tree_node.h"

namespace engine {

class TreeView;

// A row of a tree view, reused for different nodes. Derived classes can show more.
class TreeRow : public Control {
 public:
  Ref<Label> title;
  Ref<Image> icon;          // hidden if the node has none
  Ref<Image> expander;      // an arrow that points right, or down if the row is open
  Ref<RectTransform> body;  // indented by the depth; empty: never indented
  Ref<Image> back;
  Colour foreground{0.94f, 0.89f, 0.8f, 1}, selectedForeground{1, 0.88f, 0.54f, 1};
  Colour background{0, 0, 0, 0}, overBackground{1, 1, 1, 0.08f};
  Colour selectedBackground{0.73f, 0.52f, 0.27f, 0.4f};

  // May be overridden by the game.
  virtual void SetData(TreeNode& node, int depth);
  virtual void UpdateName();
  virtual void GraphicsColoring(Colour foreground, Colour background, float fadeDuration);

  TreeNode& node() const { return *node_; }
  TreeView& tree() const;
  float indent() const { return indent_; }
  void showColours();

  void submitted() override;
  bool steered(Int2 direction) override;
  void pointerEntered(const PointerEvent&) override;
  void pointerLeft(const PointerEvent&) override;
  bool pointerPressed(const PointerEvent&) override;
  bool pointerClicked(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  void dragged(const PointerEvent&) override;
  void dragEnded(const PointerEvent&) override;

 private:
  TreeNode::Pointer node_;
  float indent_ = 0;
  float bodyLeft_ = 0;
  double pressedAt_ = 0;
  bool isIndented_ = false;
};

// Allows its row to be dragged, and others to be dropped on it.
class TreeDropSupport : public Component {
 public:
  NESTED_ENUM(Place, Onto, Before, After)
  Ref<RectTransform> dropIndicator;  // a line between rows; empty: the tree's "dropIndicator"
  bool autoDropPosition = true;      // false: always drops onto the row
  bool receiveNodes = true;
  float reorderArea = 0.3f;  // share of the row's height, at each edge, for Before and After

  // May be overridden for other rules. `data` is the dragged node.
  virtual bool CanReceiveDrop(TreeNode& data, const PointerEvent& eventData);
  virtual void Drop(TreeNode& data, const PointerEvent& eventData);
  virtual void ShowDropIndicator(int index);  // above the row with this index

  Place placeOf(const PointerEvent& event) const;
  TreeRow& row() const;
  TreeView& tree() const;
  void hideDropIndicator();
  void hold();  // opens a closed row after a while
  void cancelHold();

  void disabled() override;

 protected:
  Ref<RectTransform> indicator() const;

 private:
  bool holds_ = false;
};

}  // namespace engine
