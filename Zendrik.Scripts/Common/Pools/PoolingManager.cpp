/*
 * Makes one pool per template, under a child of the shared root, and finds it again by the
 * template's InstanceId.
 */
#include "Zendrik.Scripts/Common/Pools/PoolingManager.h"

#include <fmt/format.h>

namespace Zendrik::Game {

PoolingManager::~PoolingManager() {
  if (_root) Destroy(*_root);
}

Pool& PoolingManager::Warm(Engine::Object& copied, std::size_t capacity) {
  const auto found = _pools.find(copied.InstanceId());
  // An existing pool is returned as it is, whatever `capacity` says.
  if (found != _pools.end()) return found->second;
  Engine::Object& root = _root->AddChild(fmt::format("{} {}", PoolPrefix, copied.Name()));
  return _pools.try_emplace(copied.InstanceId(), copied, root, capacity).first->second;
}

}  // namespace Zendrik::Game
