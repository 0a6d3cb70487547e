#pragma once

#include <map>
#include <string>
#include <string_view>

#include "Zendrik.Scripts/Common/Pools/Pool.h"

// One pool for each template of a scene, found by the template or by an id, such as its address:
//
//   pools.Warm("Chest", *chestTemplate, 1);
//   PooledTypedObject<LandingZoneObject> chest = pools.Rent<LandingZoneObject>("Chest", true);
//
// Renting what was never warmed throws a KeyNotFoundError.
namespace Zendrik::Game {

class PoolManager {
 public:
  // The pools lie below the root.
  explicit PoolManager(Engine::Object& root) : _root(root) {}
  virtual ~PoolManager() = default;

  // Makes copies until so many are idle.
  void Warm(Engine::Object& copied, std::size_t capacity);
  // Several ids may share a template. A pool goes when the last of its ids is given to another template.
  void Warm(std::string_view id, Engine::Object& copied, std::size_t capacity);

  PooledObject Rent(const Engine::Object& copied, bool activate);
  template <class T>
  PooledTypedObject<T> Rent(std::string_view id, bool activate) {
    return PoolOf(id).Rent<T>(activate);
  }

  void Destroy();

 private:
  Pool& PoolOf(std::string_view id);

  Engine::Ref<Engine::Object> _root;
  // Templates go by their instance ids.
  std::map<std::string, std::uint64_t, std::less<>> _templates;
  std::map<std::uint64_t, Pool> _pools;
};

}  // namespace Zendrik::Game
