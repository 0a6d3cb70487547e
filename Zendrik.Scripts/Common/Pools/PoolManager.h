#pragma once

#include <map>
#include <string>
#include <string_view>

#include "Zendrik.Scripts/Common/Pools/Pool.h"

// Has a pool for each template that a scene uses (see Pool.h). Warm creates the pool. It can also give the template an
// id, for code that knows only the id:
//
//   pools.Warm("Chest", *chestTemplate, 1);
//   PooledTypedObject<LandingZoneObject> chest = pools.Rent<LandingZoneObject>("Chest", true);
//
// Rent throws a KeyNotFoundError if Warm hasn't been called for this template or id.
namespace Zendrik::Game {

class PoolManager {
 public:
  // `root` becomes the parent of all copies that aren't rented.
  explicit PoolManager(Engine::Object& root) : _root(root) {}
  virtual ~PoolManager() = default;

  // Makes sure that at least `capacity` copies of the object `copied` are free to be rented.
  void Warm(Engine::Object& copied, std::size_t capacity);
  // Also gives the template an id, by which Rent finds the copies. A template that had this id before loses it and, if
  // it has no other id, its copies are destroyed.
  void Warm(std::string_view id, Engine::Object& copied, std::size_t capacity);

  PooledObject Rent(const Engine::Object& copied, bool activate);
  template <class T>
  PooledTypedObject<T> Rent(std::string_view id, bool activate) {
    return PoolOf(id).Rent<T>(activate);
  }

  // Destroys all pools.
  void Destroy();

 private:
  Pool& PoolOf(std::string_view id);

  Engine::Ref<Engine::Object> _root;
  std::map<std::string, std::uint64_t, std::less<>> _templates;  // for each id, the InstanceId of its template
  std::map<std::uint64_t, Pool> _pools;                          // by the InstanceId of their templates
};

}  // namespace Zendrik::Game
