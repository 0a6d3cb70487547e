#pragma once

#include <memory>

#include "Engine/Objects/World.h"

// A pool keeps copies of a template that nobody needs at the moment, and lends them to views. That is faster than
// making a new copy each time, and destroying it soon afterwards:
//
//   Pool _panels{*panelTemplate, AddChild("[Pool] panels"), 32};
//   PooledTypedObject<CardPanel> panel = _panels.Rent<CardPanel>(true);
//   panel.Instance->SetParent(&content);
//   ...
//   panel.Return();
namespace Zendrik::Game {

// For components that have to do something when their object is rented from a pool, or returned to it.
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

// The copies in a pool that are free to be rented.
struct IdleObjects {
  Engine::Ref<Engine::Object> Root;  // the parent of the copies in the scene
  std::vector<Engine::Ref<Engine::Object>> Objects;
};

// A copy that was rented from a pool.
struct PooledObject {
  Engine::Ref<Engine::Object> Instance;
  std::weak_ptr<IdleObjects> Origin;

  void Activate() const;
  // Does nothing if the pool or the copy has been destroyed.
  void Return() const;
};

template <class T>
struct PooledTypedObject : PooledObject {
  Engine::Ref<T> Component;
};

class Pool {
 public:
  // `capacity` copies are made at once, and further ones when they are needed. Copies that aren't rented are children
  // of `root`, which is destroyed together with the pool.
  Pool(Engine::Object& copied, Engine::Object& root, std::size_t capacity = 0);
  ~Pool();
  Pool(const Pool&) = delete;
  Pool& operator=(const Pool&) = delete;

  // Makes new copies until at least `capacity` of them are free to be rented.
  void Prewarm(std::size_t capacity);

  // Makes a new copy if none is free.
  PooledObject Rent(bool activate);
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
