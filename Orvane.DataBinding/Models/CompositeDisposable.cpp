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

// Ends one item. Returns false if it isn't here any more.
bool CompositeDisposable::Remove(Key key) {
  const auto found = std::ranges::find(_items, key, [](const auto& item) { return item.first; });
  if (found == _items.end()) return false;

  // An item that ends may change this collection. So it ends last, when this function returns.
  const std::shared_ptr<void> ending = std::move(found->second);
  _items.erase(found);
  return true;
}

void CompositeDisposable::Clear() {
  // An item that ends may change this collection, so all are taken out first. They end in the order of their addition.
  auto ending = std::exchange(_items, {});
  for (auto& [key, item] : ending) item.reset();
}

void CompositeDisposable::Dispose() {
  _isDisposed = true;
  Clear();
}

}  // namespace DataBinding
