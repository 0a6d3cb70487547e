#include "Orvane.DataBinding/Models/CompositeDisposable.h"

#include <algorithm>

#include "Engine/Log/Log.h"

namespace DataBinding {

DisposeAction::~DisposeAction() {
  if (_action) Engine::Guard(_action);
}

CompositeDisposable::Key CompositeDisposable::Hold(std::shared_ptr<void> item) {
  const Key key{++_added};
  if (!_isDisposed) _items.emplace_back(key, std::move(item));
  return key;
}

bool CompositeDisposable::Remove(Key key) {
  const auto found = std::ranges::find(_items, key, [](const auto& item) { return item.first; });
  if (found == _items.end()) return false;
  const std::shared_ptr<void> ending = std::move(found->second);
  _items.erase(found);
  return true;
}

void CompositeDisposable::Clear() {
  for (auto& [key, item] : std::exchange(_items, {})) item.reset();
}

void CompositeDisposable::Dispose() {
  _isDisposed = true;
  Clear();
}

}  // namespace DataBinding
