/*
 * Builds trees in which a parent owns its children and a child has a plain pointer back. insert()
 * and detach() change both sides together. clear(), which the destructor also calls, resets the
 * pointers back, so a child that is still held elsewhere does not point to a destroyed parent.
 */
#include "engine/ui/widgets/tree_node.h"

#include "engine/render/picture.h"

namespace engine {

TreeNode::Pointer TreeNode::make(std::string name, Ref<Picture> icon) {
  auto node = std::make_shared<TreeNode>();
  node->name = std::move(name);
  node->icon = std::move(icon);
  return node;
}

TreeNode::~TreeNode() { clear(); }

int TreeNode::index() const {
  if (!parent_) return -1;
  const auto isThis = [this](const Pointer& node) { return node.get() == this; };
  return int(std::ranges::find_if(parent_->children_, isThis) - parent_->children_.begin());
}

int TreeNode::depth() const { return parent_ ? parent_->depth() + 1 : 0; }

bool TreeNode::isBelow(const TreeNode& ancestor) const {
  for (const TreeNode* node = this; node; node = node->parent_)
    if (node == &ancestor) return true;
  return false;
}

TreeNode& TreeNode::add(std::string name, Ref<Picture> icon) {
  return insert(int(children_.size()), make(std::move(name), std::move(icon)));
}

TreeNode& TreeNode::insert(int index, Pointer node) {
  // isBelow() includes the node itself. In a cycle, the nodes would own each other and never be
  // freed.
  if (isBelow(*node)) throw std::logic_error("a node cannot hold itself");
  node->detach();
  node->parent_ = this;
  const auto place = std::clamp(index, 0, int(children_.size()));
  return **children_.insert(children_.begin() + place, std::move(node));
}

TreeNode::Pointer TreeNode::detach() {
  // Keeps the node alive while it leaves the list, whose pointer may be the last one. This needs a
  // node owned by a shared pointer, as from make().
  Pointer self = shared_from_this();
  if (parent_) std::erase(std::exchange(parent_, nullptr)->children_, self);
  return self;
}

void TreeNode::clear() {
  for (const Pointer& child : children_) child->parent_ = nullptr;
  children_.clear();
}

TreeNode* TreeNode::find(const std::function<bool(const TreeNode&)>& fits) const {
  for (const Pointer& child : children_) {
    if (fits(*child)) return child.get();
    if (TreeNode* below = child->find(fits)) return below;
  }
  return nullptr;
}

}  // namespace engine
