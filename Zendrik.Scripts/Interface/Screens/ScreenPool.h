#pragma once

#include <memory>
#include <vector>

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

// Reuses screens of which many are needed, such as the rows of a list: whoever needs one takes it out of the pool, and
// returns it later. The pool owns all of them, those that are in use and those that are idle. The pools of view models
// and of presenters are built on this class.
class ScreenPool {
 public:
  using Item = Engine::IDisposable;

  explicit ScreenPool(std::size_t maxIdle = 10000) : _maxIdle(maxIdle) {}

  // Takes the item that has become idle last into use again, and returns it. Returns null if none is idle.
  Item* TakeIdle();
  // Adds a new item, which is in use from now on.
  Item& Add(std::unique_ptr<Item> item);
  bool IsInUse(const Item& item) const;
  // Makes an item idle that was in use. If the pool has `maxIdle` idle items already, the item is disposed.
  void Return(Item& item) {
    const bool isRoomLeft = _idle.size() < _maxIdle;
    EndUse(item, isRoomLeft);
  }
  // Disposes an item that is in use, so that it isn't used again.
  void Drop(Item& item) { EndUse(item, /*isKept=*/false); }
  void DisposeIdle();

  // Returns all items that are in use, in the order in which they were taken.
  template <class T>
  std::vector<T*> ItemsInUse() const {
    std::vector<T*> items;
    for (const auto& item : _inUse) items.push_back(static_cast<T*>(item.get()));
    return items;
  }

 private:
  void EndUse(Item& item, bool isKept);

  std::size_t _maxIdle;
  // Disposed items aren't destroyed at once, because one of their own functions may still be running. They are
  // destroyed when the next item is taken.
  std::vector<std::unique_ptr<Item>> _inUse, _idle, _disposed;
};

}  // namespace Zendrik::Game
