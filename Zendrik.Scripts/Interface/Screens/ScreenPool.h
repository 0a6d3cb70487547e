#pragma once

#include <memory>
#include <vector>

#include "Engine/Scopes/Service.h"

namespace Zendrik::Game {

// What the pools of view models and presenters have in common. It owns all of them, handed out or idle.
class ScreenPool {
 public:
  using Item = Engine::IDisposable;

  explicit ScreenPool(std::size_t mostIdle = 10000) : _mostIdle(mostIdle) {}

  // The one that came back last; null when none is idle.
  Item* TakeIdle();
  // A new one, which counts as handed out.
  Item& Add(std::unique_ptr<Item> item);
  bool IsHandedOut(const Item& item) const;
  // One too many is disposed.
  void Return(Item& item) { TakeBack(item, _idle.size() < _mostIdle); }
  // For one that is of no more use.
  void Drop(Item& item) { TakeBack(item, false); }
  void DisposeIdle();

  // In the order in which they were.
  template <class T>
  std::vector<T*> HandedOut() const {
    std::vector<T*> items;
    for (const auto& item : _handedOut) items.push_back(static_cast<T*>(item.get()));
    return items;
  }

 private:
  void TakeBack(Item& item, bool isKept);

  std::size_t _mostIdle;
  // The disposed stay in memory until the next is taken: one may have been returned by its own handler.
  std::vector<std::unique_ptr<Item>> _handedOut, _idle, _disposed;
};

}  // namespace Zendrik::Game
