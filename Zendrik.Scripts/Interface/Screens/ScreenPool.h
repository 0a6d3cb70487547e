#pragma once

#include <memory>
#include <vector>

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

// Reuses screens of which many are needed, such as the rows of a list. The pool owns all of them, those that are in use
// and those that are idle.
class ScreenPool {
 public:
  using Item = Engine::IDisposable;

  explicit ScreenPool(std::size_t maxIdle = 10000) : _maxIdle(maxIdle) {}

  Item* TakeIdle();                       // null if none is idle
  Item& Add(std::unique_ptr<Item> item);  // it is in use from now on
  bool IsInUse(const Item& item) const;
  void Return(Item& item) {
    const bool isRoomLeft = _idle.size() < _maxIdle;
    EndUse(item, isRoomLeft);
  }
  void Drop(Item& item) { EndUse(item, /*isKept=*/false); }
  void DisposeIdle();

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
