#pragma once

#include <map>
#include <ranges>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {

// A map that tells what comes and goes, for view models that keep a child for each item.
template <class TKey, class TValue>
class DictionaryField {
 public:
  // Raised while the value is in the map.
  Framework::Event<const TValue&> Added, Removed;

  void Add(TKey key, TValue value) {
    const auto [entry, isNew] = _values.try_emplace(std::move(key), std::move(value));
    if (!isNew) throw Framework::DuplicateKeyError();
    Added.Raise(entry->second);
  }
  bool Remove(const TKey& key) {
    if (const TValue* const value = TryGetValue(key)) Removed.Raise(*value);
    return _values.erase(key) > 0;
  }
  const TValue* TryGetValue(const TKey& key) const {
    const auto found = _values.find(key);
    return found == _values.end() ? nullptr : &found->second;
  }
  auto GetValues() const { return std::views::values(_values); }

 private:
  std::map<TKey, TValue> _values;
};

}  // namespace Zendrik::Game
