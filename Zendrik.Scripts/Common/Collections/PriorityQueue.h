#pragma once

#include <algorithm>
#include <cstddef>
#include <typeinfo>
#include <utility>
#include <vector>

namespace Zendrik::Game {

// Hands out the element of the lowest priority first, and elements of equal priority in the order they came in. Any
// element can be taken out of turn.
template <class TElement, class TPriority>
class PriorityQueue {
 public:
  std::size_t Count() const { return _entries.size(); }

  void Enqueue(TElement element, TPriority priority) {
    const auto place = std::upper_bound(_entries.begin(), _entries.end(), priority,
                                        [](const TPriority& a, const Entry& b) { return a < b.Priority; });
    _entries.insert(place, {std::move(element), std::move(priority)});
  }

  // A default element (null, for pointers) when the queue is empty.
  TElement Peek() const { return _entries.empty() ? TElement() : _entries.front().Element; }
  TElement Dequeue() {
    if (_entries.empty()) return TElement();
    TElement first = std::move(_entries.front().Element);
    _entries.erase(_entries.begin());
    return first;
  }

  // Removes the first equal element, if there is one.
  void Dequeue(const TElement& element) {
    const auto found =
        std::find_if(_entries.begin(), _entries.end(), [&](const Entry& entry) { return entry.Element == element; });
    if (found != _entries.end()) _entries.erase(found);
  }
  void RemoveAllWithPriority(const TPriority& priority) {
    std::erase_if(_entries, [&](const Entry& entry) { return entry.Priority == priority; });
  }
  // For elements that are pointers: removes those to objects of exactly this class.
  void RemoveAllWithType(const std::type_info& type) {
    std::erase_if(_entries, [&](const Entry& entry) {
      const auto& object = *entry.Element;
      return typeid(object) == type;
    });
  }
  void Clear() { _entries.clear(); }

 private:
  struct Entry {
    TElement Element;
    TPriority Priority;
  };

  std::vector<Entry> _entries;  // by ascending priority
};

}  // namespace Zendrik::Game
