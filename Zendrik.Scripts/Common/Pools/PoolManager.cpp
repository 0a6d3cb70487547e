#include "Zendrik.Scripts/Common/Pools/PoolManager.h"

#include <algorithm>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

// Makes copies of the object ahead of time, which Rent lends out.
void PoolManager::Warm(Engine::Object& copied, std::size_t capacity) {
  const std::uint64_t templateId = copied.InstanceId();
  const auto pool = _pools.find(templateId);
  if (pool != _pools.end()) {
    pool->second.Prewarm(capacity);
  } else {
    _pools.try_emplace(templateId, copied, _root->AddChild("[Pool] " + copied.Name()), capacity);
  }
}

// From now on, Rent(id) lends out copies of this template. So many (`capacity`) are made ahead of time.
void PoolManager::Warm(std::string_view id, Engine::Object& copied, std::size_t capacity) {
  const std::uint64_t newTemplate = copied.InstanceId();
  const auto entry = _templates.find(id);
  if (entry == _templates.end()) {
    _templates.emplace(id, newTemplate);
  } else {
    // The id may have stood for another template until now.
    const std::uint64_t oldTemplate = std::exchange(entry->second, newTemplate);
    const bool isOldNeeded =
        std::ranges::any_of(_templates, [&](const auto& other) { return other.second == oldTemplate; });
    if (!isOldNeeded) _pools.erase(oldTemplate);
  }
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
