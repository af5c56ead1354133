#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"

namespace engine {

class NodeGraph;

// An asset that lies in the file of its graph. A port is a list of references, in their order.
class Node : public Asset {
 public:
  Ref<NodeGraph> graph;
};

// An asset whose file holds further ones: "nodes": [{"is": "Class", "name": "first", …}, …].
// Within the file they are "#first", elsewhere "Folder/Graph#first".
class NodeGraph : public Asset {
 public:
  std::vector<std::unique_ptr<Node>> nodes;

  Node& add(std::unique_ptr<Node> node);
  Ref<Node> node(std::string_view name) const;  // or none
};

}  // namespace engine
