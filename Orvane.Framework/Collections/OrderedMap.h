#pragma once

#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Framework {

// A map whose entries keep the order in which their keys were first set. The game's rules need this: client and server
// must go through a map in the same order, for example when they draw cards of each rarity at random.
template <class K, class V>
class OrderedMap {
 public:
  using Entry = std::pair<K, V>;

  std::size_t Count() const { return _entries.size(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }

  const V* Find(const K& key) const {
    const auto found = _places.find(key);
    return found == _places.end() ? nullptr : &_entries[found->second].second;
  }
  // If the key exists already, its entry stays where it is.
  void Set(K key, V value) {
    const auto [place, added] = _places.try_emplace(key, _entries.size());
    if (added) {
      _entries.emplace_back(std::move(key), std::move(value));
    } else {
      _entries[place->second].second = std::move(value);
    }
  }
  void Clear() {
    _entries.clear();
    _places.clear();
  }

  bool operator==(const OrderedMap& other) const { return _entries == other._entries; }

 private:
  std::vector<Entry> _entries;
  std::unordered_map<K, std::size_t> _places;
};

}  // namespace Framework
