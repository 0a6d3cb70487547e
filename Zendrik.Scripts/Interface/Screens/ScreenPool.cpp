#include "Zendrik.Scripts/Interface/Screens/ScreenPool.h"

#include <algorithm>

namespace Zendrik::Game {

ScreenPool::Item* ScreenPool::TakeIdle() {
  _disposed.clear();
  if (_idle.empty()) return nullptr;
  Item& item = Add(std::move(_idle.back()));
  _idle.pop_back();
  return &item;
}

ScreenPool::Item& ScreenPool::Add(std::unique_ptr<Item> item) {
  return *_handedOut.emplace_back(std::move(item));
}

bool ScreenPool::IsHandedOut(const Item& item) const {
  return std::ranges::find(_handedOut, &item, &std::unique_ptr<Item>::get) != _handedOut.end();
}

void ScreenPool::TakeBack(Item& item, bool isKept) {
  const auto found = std::ranges::find(_handedOut, &item, &std::unique_ptr<Item>::get);
  if (found == _handedOut.end()) return;
  (isKept ? _idle : _disposed).push_back(std::move(*found));
  _handedOut.erase(found);
  if (!isKept) item.Dispose();
}

void ScreenPool::DisposeIdle() {
  for (std::unique_ptr<Item>& item : std::exchange(_idle, {})) _disposed.emplace_back(std::move(item))->Dispose();
}

}  // namespace Zendrik::Game
