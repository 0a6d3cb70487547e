#include "Zendrik.Scripts/Interface/Screens/ScreenPool.h"

#include <algorithm>

namespace Zendrik::Game {

// Returns the idle item that was returned last, which is in use from now on. Returns null if none is idle.
ScreenPool::Item* ScreenPool::TakeIdle() {
  _disposed.clear();
  if (_idle.empty()) return nullptr;
  Item& item = Add(std::move(_idle.back()));
  _idle.pop_back();
  return &item;
}

ScreenPool::Item& ScreenPool::Add(std::unique_ptr<Item> item) {
  return *_inUse.emplace_back(std::move(item));
}

bool ScreenPool::IsInUse(const Item& item) const {
  return std::ranges::find(_inUse, &item, &std::unique_ptr<Item>::get) != _inUse.end();
}

// Takes an item that was in use back into the pool, and disposes it unless it is kept for later.
void ScreenPool::EndUse(Item& item, bool isKept) {
  const auto found = std::ranges::find(_inUse, &item, &std::unique_ptr<Item>::get);
  if (found == _inUse.end()) return;

  // Move the item before Dispose, which may call the pool again.
  std::vector<std::unique_ptr<Item>>& target = isKept ? _idle : _disposed;
  target.push_back(std::move(*found));
  _inUse.erase(found);
  if (!isKept) item.Dispose();
}

// Disposes all items that are not in use.
void ScreenPool::DisposeIdle() {
  std::vector<std::unique_ptr<Item>> items = std::exchange(_idle, {});
  for (std::unique_ptr<Item>& item : items) {
    Item& disposed = *_disposed.emplace_back(std::move(item));
    disposed.Dispose();
  }
}

}  // namespace Zendrik::Game
