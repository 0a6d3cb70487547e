#pragma once

#include <map>
#include <string_view>

#include "Zendrik.Scripts/Common/Pools/Pool.h"

namespace Zendrik::Game {

// Keeps a pool for each template (see Pool.h).
class PoolingManager {
 public:
  static constexpr std::size_t DefaultCapacity = 32;
  static constexpr std::string_view PoolPrefix = "[Pool]";

  // `root` becomes the parent of all copies that aren't rented. It is destroyed together with the manager.
  explicit PoolingManager(Engine::Object& root) : _root(root) {}
  ~PoolingManager();
  PoolingManager(const PoolingManager&) = delete;
  PoolingManager& operator=(const PoolingManager&) = delete;

  // Returns the pool of this template. If there is none yet, creates it with `capacity` copies.
  Pool& Warm(Engine::Object& copied, std::size_t capacity);
  Pool& GetPool(Engine::Object& copied) { return Warm(copied, DefaultCapacity); }
  bool HasPool(const Engine::Object& copied) const { return _pools.contains(copied.InstanceId()); }
  void DestroyPool(const Engine::Object& copied) { _pools.erase(copied.InstanceId()); }

 private:
  Engine::Ref<Engine::Object> _root;
  std::map<std::uint64_t, Pool> _pools;  // by the InstanceId of their templates
};

}  // namespace Zendrik::Game
