#pragma once

#include <memory>

#include "Engine/Objects/World.h"

// Pools keep switched-off copies of a template, so that views which show many short-lived ones need not make and
// destroy them:
//
//   Pool _panels{*panelTemplate, AddChild("[Pool] panels"), 32};
//   PooledTypedObject<CardPanel> panel = _panels.Rent<CardPanel>(true);
//   panel.Instance->SetParent(&content);
//   ...
//   panel.Return();
namespace Zendrik::Game {

// For components of the copy itself, which are told when it is rented and when it comes back.
class IObjectRentable {
 public:
  virtual void OnRent() = 0;

 protected:
  ~IObjectRentable() = default;
};
class IObjectReturnable {
 public:
  virtual void OnReturn() = 0;

 protected:
  ~IObjectReturnable() = default;
};

// The copies of a pool that nobody has rented, last in, first out.
struct IdleObjects {
  Engine::Ref<Engine::Object> Root;
  std::vector<Engine::Ref<Engine::Object>> Objects;
};

// A rented copy. Without a pool, or when that is gone, Return does nothing.
struct PooledObject {
  Engine::Ref<Engine::Object> Instance;
  std::weak_ptr<IdleObjects> Origin;

  void Activate() const;
  void Return() const;
};

template <class T>
struct PooledTypedObject : PooledObject {
  Engine::Ref<T> Component;
};

class Pool {
 public:
  // The idle copies lie below the root, which goes with the pool.
  Pool(Engine::Object& copied, Engine::Object& root, std::size_t capacity = 0);
  ~Pool();
  Pool(const Pool&) = delete;
  Pool& operator=(const Pool&) = delete;

  // Makes copies until so many are idle.
  void Prewarm(std::size_t capacity);

  PooledObject Rent(bool activate);
  // The same with the component that the template carries.
  template <class T>
  PooledTypedObject<T> Rent(bool activate) {
    PooledObject rented = Rent(activate);
    T* const component = rented.Instance->template Find<T>();
    return {std::move(rented), component};
  }

 private:
  Engine::Object& MakeCopy() const;

  Engine::Ref<Engine::Object> _template;
  std::shared_ptr<IdleObjects> _idle;
};

}  // namespace Zendrik::Game
