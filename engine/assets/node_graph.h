#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"

namespace engine {

class NodeGraph;

// An asset inside the file of its graph. Ports are lists of references, in order.
class Node : public Asset {
 public:
  Ref<NodeGraph> graph;
};

// An asset whose file contains further ones: "nodes": [{"is": "Class", "name": "first", …}, …].
// References to them are "#first" within the file, and "Folder/Graph#first" elsewhere.
class NodeGraph : public Asset {
 public:
  std::vector<std::unique_ptr<Node>> nodes;

  Node& add(std::unique_ptr<Node> node);
  Ref<Node> node(std::string_view name) const;  // empty if there is none
};

}  // namespace engine
