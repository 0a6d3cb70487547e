#pragma once

#include <map>
#include <string_view>

#include "Zendrik.Scripts/Common/Pools/Pool.h"

namespace Zendrik::Game {

// One pool for each template, made when it is first asked for.
class PoolingManager {
 public:
  static constexpr std::size_t DefaultCapacity = 32;
  static constexpr std::string_view PoolPrefix = "[Pool]";

  // The pools lie below the root, which goes with the manager.
  explicit PoolingManager(Engine::Object& root) : _root(root) {}
  ~PoolingManager();
  PoolingManager(const PoolingManager&) = delete;
  PoolingManager& operator=(const PoolingManager&) = delete;

  // Makes the pool with so many copies, unless there is one.
  Pool& Warm(Engine::Object& copied, std::size_t capacity);
  Pool& GetPool(Engine::Object& copied) { return Warm(copied, DefaultCapacity); }
  bool HasPool(const Engine::Object& copied) const { return _pools.contains(copied.InstanceId()); }
  void DestroyPool(const Engine::Object& copied) { _pools.erase(copied.InstanceId()); }

 private:
  Engine::Ref<Engine::Object> _root;
  std::map<std::uint64_t, Pool> _pools;  // by the template's number
};

}  // namespace Zendrik::Game
