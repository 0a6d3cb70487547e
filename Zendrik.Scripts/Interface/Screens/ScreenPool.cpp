#include "Zendrik.Scripts/Interface/Screens/ScreenPool.h"

#include <algorithm>

namespace Zendrik::Game {

ScreenPool::Item* ScreenPool::TakeIdle() {
  // Disposed items couldn't be destroyed earlier, for one of their own functions may have been running.
  _disposed.clear();
  if (_idle.empty()) return nullptr;
  Item& item = Add(std::move(_idle.back()));  // adds it to the items in use
  _idle.pop_back();
  return &item;
}

ScreenPool::Item& ScreenPool::Add(std::unique_ptr<Item> item) {
  return *_inUse.emplace_back(std::move(item));
}

bool ScreenPool::IsInUse(const Item& item) const {
  return std::ranges::find(_inUse, &item, &std::unique_ptr<Item>::get) != _inUse.end();
}

void ScreenPool::EndUse(Item& item, bool isKept) {
  const auto found = std::ranges::find(_inUse, &item, &std::unique_ptr<Item>::get);
  if (found == _inUse.end()) return;

  // Even a disposed item is kept for now, because one of its own functions may be calling this one. TakeIdle destroys
  // it later. The item is moved first, for Dispose may call the pool again.
  std::vector<std::unique_ptr<Item>>& target = isKept ? _idle : _disposed;
  target.push_back(std::move(*found));
  _inUse.erase(found);
  if (!isKept) item.Dispose();
}

// The items aren't destroyed yet, for one of them may be calling this function.
void ScreenPool::DisposeIdle() {
  std::vector<std::unique_ptr<Item>> items = std::exchange(_idle, {});
  for (std::unique_ptr<Item>& item : items) {
    Item& disposed = *_disposed.emplace_back(std::move(item));
    disposed.Dispose();
  }
}

}  // namespace Zendrik::Game
