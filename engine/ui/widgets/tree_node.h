#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/types/values.h"

namespace engine {

// What a row of a tree or list shows. It knows no widget, so it can be built and read without one.
// Whoever takes a node out of its parent keeps it alive.
class TreeNode : public std::enable_shared_from_this<TreeNode> {
 public:
  using Pointer = std::shared_ptr<TreeNode>;

  std::string name;  // rich text
  Ref<Picture> icon;
  int value = 0;
  std::any tag;  // whatever its owner wants to find again
  bool isExpanded = false;
  bool isVisible = true;  // off: neither it nor what lies below has a row

  static Pointer make(std::string name, Ref<Picture> icon = {});
  ~TreeNode();

  TreeNode* parent() const { return parent_; }
  const std::vector<Pointer>& children() const { return children_; }
  int index() const;                             // among its siblings; -1: it has no parent
  int depth() const;                             // 0: it has no parent
  bool isBelow(const TreeNode& ancestor) const;  // itself counts

  TreeNode& add(std::string name, Ref<Picture> icon = {});
  // It leaves its former parent first, and the index counts without it. Beyond the end: the last.
  TreeNode& insert(int index, Pointer node);
  Pointer detach();
  void clear();

  // The first below it that fits, a parent before its children; or none.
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
