#include "Zendrik.Scripts/Common/Pools/Pool.h"

#include "Engine/Log/Log.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

using Engine::Object;

void PooledObject::Activate() const {
  if (!Instance) return Engine::Logger::LogWarning("PooledObject Instance is empty");
  Instance->SetActive(true);
}

void PooledObject::Return() const {
  const std::shared_ptr<IdleObjects> pool = Origin.lock();
  if (!pool || !Instance) return;  // one of them has been destroyed
  Instance->SetActive(false);
  Instance->SetParent(pool->Root.Get());
  // Views give their objects back when they are destroyed, and an error in a destructor would end the game.
  for (IObjectReturnable* component : Instance->FindAll<IObjectReturnable>()) {
    Engine::Guard([&] { component->OnReturn(); });
  }
  pool->Objects.push_back(Instance);
}

Pool::Pool(Object& copied, Object& root, std::size_t capacity)
    : _template(copied), _idle(std::make_shared<IdleObjects>(IdleObjects{root, {}})) {
  Prewarm(capacity);
}

Pool::~Pool() {
  if (_idle->Root) Destroy(*_idle->Root);
}

void Pool::Prewarm(std::size_t capacity) {
  _idle->Objects.reserve(capacity);
  while (_idle->Objects.size() < capacity) _idle->Objects.emplace_back(MakeCopy());
}

PooledObject Pool::Rent(bool activate) {
  // _idle has the copies that nobody uses. If one has been destroyed meanwhile, its Ref is empty.
  Engine::Ref<Object> instance;
  while (!instance && !_idle->Objects.empty()) {
    instance = _idle->Objects.back();
    _idle->Objects.pop_back();
  }
  if (!instance) instance = MakeCopy();

  for (IObjectRentable* component : instance->FindAll<IObjectRentable>()) component->OnRent();
  const PooledObject rented{instance, _idle};
  if (activate) rented.Activate();
  return rented;
}

Object& Pool::MakeCopy() const {
  std::unique_ptr<Object> copy = _template->Clone();
  copy->SetActive(false);
  return _idle->Root->AddChild(std::move(copy));
}

}  // namespace Zendrik::Game
