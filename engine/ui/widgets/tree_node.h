#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/types/values.h"

namespace engine {

// The data of a row in a tree or list. It is independent of widgets. To keep a node after removing
// it from its parent, hold on to the Pointer.
class TreeNode : public std::enable_shared_from_this<TreeNode> {
 public:
  using Pointer = std::shared_ptr<TreeNode>;

  std::string name;  // rich text
  Ref<Picture> icon;
  int value = 0;
  std::any tag;  // for use by the owner
  bool isExpanded = false;
  bool isVisible = true;  // false: no row, neither for it nor for nodes below

  static Pointer make(std::string name, Ref<Picture> icon = {});
  ~TreeNode();

  TreeNode* parent() const { return parent_; }
  const std::vector<Pointer>& children() const { return children_; }
  int index() const;                             // among its siblings; -1 without a parent
  int depth() const;                             // 0 without a parent
  bool isBelow(const TreeNode& ancestor) const;  // including itself

  TreeNode& add(std::string name, Ref<Picture> icon = {});
  // Moves a node here. `index` does not count the node itself. Past the end: the last.
  TreeNode& insert(int index, Pointer node);
  Pointer detach();
  void clear();

  // Returns the first matching node below, parents before children, or null.
  TreeNode* find(const std::function<bool(const TreeNode&)>& fits) const;
  template <class Tag>
  const Tag* tagAs() const {
    return std::any_cast<Tag>(&tag);
  }

 private:
  TreeNode* parent_ = nullptr;
  std::vector<Pointer> children_;
};

}  // namespace engine
