#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace Zendrik::Game {

// A node of a tree, which owns its children. The board's chunks are stored in such nodes: the children of a chunk are
// the chunks that follow it.
template <class T>
class GraphNode : public std::enable_shared_from_this<GraphNode<T>> {
 public:
  using Ptr = std::shared_ptr<GraphNode>;

  explicit GraphNode(T value) : Value(std::move(value)) {}

  const T Value;

  const std::vector<Ptr>& Children() const { return _children; }
  Ptr AddChild(T value) { return _children.emplace_back(std::make_shared<GraphNode>(std::move(value))); }

  // Searches everything below this node, its children first.
  template <class Fits>
  Ptr FindChild(const Fits& fits) const {
    for (const Ptr& child : _children) {
      if (fits(child->Value)) return child;
    }
    for (const Ptr& child : _children) {
      if (Ptr found = child->FindChild(fits)) return found;
    }
    return nullptr;
  }

  // Returns the way from the target back up to this node, including both, or nothing if the target isn't below it.
  std::vector<Ptr> GetReversedPathTo(const GraphNode& target) {
    if (this == &target) return {this->shared_from_this()};
    for (const Ptr& child : _children) {
      std::vector<Ptr> path = child->GetReversedPathTo(target);
      if (path.empty()) continue;
      path.push_back(this->shared_from_this());
      return path;
    }
    return {};
  }

  // Returns all nodes below this one, parents before children. `end` and everything below it are left out.
  std::vector<Ptr> GetNodesBetween(const GraphNode& end) const {
    std::vector<Ptr> nodes;
    for (const Ptr& child : _children) {
      if (this == &end || child.get() == &end) continue;
      nodes.push_back(child);
      for (const Ptr& below : child->GetNodesBetween(end)) nodes.push_back(below);
    }
    return nodes;
  }

 private:
  std::vector<Ptr> _children;
};

}  // namespace Zendrik::Game
