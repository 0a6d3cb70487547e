#include "Zendrik.Scripts/Common/Pools/Pool.h"

#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

using Engine::Object;

void PooledObject::Activate() const {
  if (!Instance) return Engine::Logger::LogWarning("PooledObject Instance is empty");
  Instance->SetActive(true);
}

// Gives the copy back to its pool, and switches it off. Does nothing if the pool or the copy is destroyed.
void PooledObject::Return() const {
  const std::shared_ptr<IdleObjects> pool = Origin.lock();
  if (!pool || !Instance) return;
  Instance->SetActive(false);
  Instance->SetParent(pool->Root.Get());
  for (IObjectReturnable* component : Instance->FindAll<IObjectReturnable>()) component->OnReturn();
  pool->Objects.push_back(Instance);
}

Pool::Pool(Object& copied, Object& root, std::size_t capacity)
    : _template(copied), _idle(std::make_shared<IdleObjects>(IdleObjects{root, {}})) {
  Prewarm(capacity);
}

Pool::~Pool() {
  if (_idle->Root) Destroy(*_idle->Root);
}

// Makes new copies of the template until this many are free, so that Rent doesn't have to make them later.
void Pool::Prewarm(std::size_t capacity) {
  _idle->Objects.reserve(capacity);
  while (_idle->Objects.size() < capacity) _idle->Objects.emplace_back(MakeCopy());
}

// Lends out a copy of the template that nobody uses at the moment. Makes a new one if there is none. With `activate`,
// also switches the copy on.
PooledObject Pool::Rent(bool activate) {
  // Take the copy that was returned last. If it has been destroyed meanwhile, its Ref is empty. Then try the one before
  // it.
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

// Makes a copy of the template, and switches the copy off.
Object& Pool::MakeCopy() const {
  std::unique_ptr<Object> copy = _template->Clone();
  copy->SetActive(false);
  return _idle->Root->AddChild(std::move(copy));
}

}  // namespace Zendrik::Game
