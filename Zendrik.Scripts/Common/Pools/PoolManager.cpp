#include "Zendrik.Scripts/Common/Pools/PoolManager.h"

#include <algorithm>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

void PoolManager::Warm(Engine::Object& copied, std::size_t capacity) {
  if (const auto found = _pools.find(copied.InstanceId()); found != _pools.end())
    return found->second.Prewarm(capacity);
  _pools.try_emplace(copied.InstanceId(), copied, _root->AddChild("[Pool] " + copied.Name()), capacity);
}

void PoolManager::Warm(std::string_view id, Engine::Object& copied, std::size_t capacity) {
  const auto link = _templates.try_emplace(std::string(id), copied.InstanceId()).first;
  const std::uint64_t before = std::exchange(link->second, copied.InstanceId());
  if (std::ranges::none_of(_templates, [&](const auto& other) { return other.second == before; })) _pools.erase(before);
  Warm(copied, capacity);
}

PooledObject PoolManager::Rent(const Engine::Object& copied, bool activate) {
  const auto found = _pools.find(copied.InstanceId());
  if (found == _pools.end()) throw Framework::KeyNotFoundError("id not found " + copied.Name());
  return found->second.Rent(activate);
}

Pool& PoolManager::PoolOf(std::string_view id) {
  const auto found = _templates.find(id);
  if (found == _templates.end()) throw Framework::KeyNotFoundError("id not found " + std::string(id));
  return _pools.at(found->second);
}

void PoolManager::Destroy() {
  _pools.clear();
  _templates.clear();
}

}  // namespace Zendrik::Game
