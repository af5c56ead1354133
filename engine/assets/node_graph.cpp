/*
 * Links each node to its graph when adding it, and finds nodes by searching their names.
 */
#include "engine/assets/node_graph.h"

namespace engine {

Node& NodeGraph::add(std::unique_ptr<Node> node) {
  node->graph = this;
  return *nodes.emplace_back(std::move(node));
}

Ref<Node> NodeGraph::node(std::string_view name) const {
  for (const auto& one : nodes)
    if (one->name == name) return one.get();
  return {};
}

}  // namespace engine
