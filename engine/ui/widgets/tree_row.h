#pragma once

#include "engine/ui/control.h"
#include "engine/ui/widgets/tree_node.h"

namespace engine {

class TreeView;

// A row of a tree view. It is filled again and again, each time for another node. Derived classes
// can show more of it.
class TreeRow : public Control {
 public:
  Ref<Label> title;
  Ref<Image> icon;          // hidden when the node has none
  Ref<Image> expander;      // an arrow to the right; turned down while the row is open
  Ref<RectTransform> body;  // moved right by each level; none: no row is indented
  Ref<Image> back;
  Colour foreground{0.94f, 0.89f, 0.8f, 1}, selectedForeground{1, 0.88f, 0.54f, 1};
  Colour background{0, 0, 0, 0}, overBackground{1, 1, 1, 0.08f};
  Colour selectedBackground{0.73f, 0.52f, 0.27f, 0.4f};

  // For game code that overrides them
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

// Lets its row be dragged, and takes others that are dropped on it.
class TreeDropSupport : public Component {
 public:
  NESTED_ENUM(Place, Onto, Before, After)
  Ref<RectTransform> dropIndicator;  // a line over the rows; none: the child "dropIndicator" of the
                                     // tree
  bool autoDropPosition = true;      // off: everything is dropped onto the row
  bool receiveNodes = true;
  float reorderArea = 0.3f;  // share of the height, above and below, that means before and after

  // For game code that has other rules. `data` is the dragged node.
  virtual bool CanReceiveDrop(TreeNode& data, const PointerEvent& eventData);
  virtual void Drop(TreeNode& data, const PointerEvent& eventData);
  virtual void ShowDropIndicator(int index);  // above the row with this index

  Place placeOf(const PointerEvent& event) const;
  TreeRow& row() const;
  TreeView& tree() const;
  void hideDropIndicator();
  void hold();  // a closed row opens after a while
  void cancelHold();

  void disabled() override;

 protected:
  Ref<RectTransform> indicator() const;

 private:
  bool holds_ = false;
};

}  // namespace engine
