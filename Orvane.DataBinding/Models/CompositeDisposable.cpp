#include "Orvane.DataBinding/Models/CompositeDisposable.h"

#include <algorithm>

#include "Engine/Log/Log.h"

namespace DataBinding {

DisposeAction::~DisposeAction() {
  if (_action) Engine::Guard(_action);
}

CompositeDisposable::Key CompositeDisposable::Hold(std::shared_ptr<void> item) {
  const Key key{++_added};
  if (!_isDisposed) _items.emplace_back(key, std::move(item));  // otherwise, nobody holds the item, and so it ends
  return key;
}

bool CompositeDisposable::Remove(Key key) {
  const auto found = std::ranges::find(_items, key, [](const auto& item) { return item.first; });
  if (found == _items.end()) return false;

  // When an item is destroyed, it may change this collection. So take the item out of the list first. It is destroyed
  // when this function returns.
  const std::shared_ptr<void> ending = std::move(found->second);
  _items.erase(found);
  return true;
}

void CompositeDisposable::Clear() {
  // When an item is destroyed, it may change this collection. So take all items out of the list first.
  auto ending = std::exchange(_items, {});
  for (auto& [key, item] : ending) item.reset();
}

void CompositeDisposable::Dispose() {
  _isDisposed = true;
  Clear();
}

}  // namespace DataBinding
