#pragma once

#include <algorithm>
#include <cstddef>
#include <typeinfo>
#include <utility>
#include <vector>

namespace Zendrik::Game {

// A queue from which the element with the lowest priority value is taken first. Elements with the same priority are
// taken in the order in which they were added.
template <class TElement, class TPriority>
class PriorityQueue {
 public:
  std::size_t Count() const { return _entries.size(); }

  void Enqueue(TElement element, TPriority priority) {
    const auto place = std::upper_bound(_entries.begin(), _entries.end(), priority,
                                        [](const TPriority& a, const Entry& b) { return a < b.Priority; });
    _entries.insert(place, {std::move(element), std::move(priority)});
  }

  // If the queue is empty, these two return TElement(), which is null for pointers.
  TElement Peek() const { return _entries.empty() ? TElement() : _entries.front().Element; }
  TElement Dequeue() {
    if (_entries.empty()) return TElement();
    TElement first = std::move(_entries.front().Element);
    _entries.erase(_entries.begin());
    return first;
  }

  // Removes the first element that is equal to this one, wherever it is in the queue.
  void Dequeue(const TElement& element) {
    const auto found =
        std::find_if(_entries.begin(), _entries.end(), [&](const Entry& entry) { return entry.Element == element; });
    if (found != _entries.end()) _entries.erase(found);
  }
  void RemoveAllWithPriority(const TPriority& priority) {
    std::erase_if(_entries, [&](const Entry& entry) { return entry.Priority == priority; });
  }
  // Only for queues of pointers. Objects of derived classes stay.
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
