#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Tools/Reactive/Equality.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// Collections that call a trigger when an element is added or removed. To show each element on a screen for as long
// as it is in the collection, use a DictionaryGroupController.
namespace Tools {

// What all collections in this file have in common. New elements come last, except for those that EventList inserts.
template <class T>
class ICollectionUnitModels {
 public:
  std::size_t Count() const { return _items.size(); }
  const T& operator[](std::size_t index) const {
    if (index >= _items.size()) throw Framework::IndexError();
    return _items[index];
  }
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }

  Trigger1<T> Added;
  Trigger1<T> Removed;

 protected:
  ICollectionUnitModels() = default;
  ~ICollectionUnitModels() = default;

  void Append(T item) {
    _items.push_back(item);
    Added.Call(std::move(item));
  }
  auto Find(const T& item) const {
    return std::ranges::find_if(_items, [&item](const T& other) { return AreEqual(other, item); });
  }
  // Removes the first element that equals `item`, but doesn't call Removed.
  bool Take(const T& item) {
    const auto found = Find(item);
    if (found == _items.end()) return false;
    _items.erase(found);
    return true;
  }

  std::vector<T> _items;
};

// A list. Add, Remove and RemoveAt call triggers, but Insert, Set and Clear don't.
template <class T>
class EventList : public ICollectionUnitModels<T> {
 public:
  void Add(T item) {
    this->Append(std::move(item));
    Changed.Call();
  }
  void Insert(std::size_t index, T item) {
    if (index > this->Count()) throw Framework::IndexError();
    this->_items.insert(this->_items.begin() + static_cast<std::ptrdiff_t>(index), std::move(item));
  }
  void Set(std::size_t index, T item) {
    if (index >= this->Count()) throw Framework::IndexError();
    this->_items[index] = std::move(item);
  }
  // Removes the first element that equals `item`. Calls Removed and Changed even if there is none.
  bool Remove(T item) {
    const bool removed = this->Take(item);
    this->Removed.Call(std::move(item));
    Changed.Call();
    return removed;
  }
  void RemoveAt(std::size_t index) {
    T item = (*this)[index];
    this->_items.erase(this->_items.begin() + static_cast<std::ptrdiff_t>(index));
    this->Removed.Call(std::move(item));
    Changed.Call();
  }
  void Clear() { this->_items.clear(); }

  std::ptrdiff_t IndexOf(const T& item) const {
    const auto found = this->Find(item);
    return found == this->end() ? -1 : found - this->begin();
  }
  bool Contains(const T& item) const { return this->Find(item) != this->end(); }

  // Called each time after the trigger Added or Removed was called.
  Trigger Changed;
};

template <class T>
using CollectionUnitModels = EventList<T>;
template <class T>
using ReactiveList = EventList<T>;

template <class T>
class EventHashSet : public ICollectionUnitModels<T> {
 public:
  bool Add(T item) {
    if (Contains(item)) return false;
    this->Append(std::move(item));
    return true;
  }
  bool Remove(T item) {
    if (!this->Take(item)) return false;
    this->Removed.Call(std::move(item));
    return true;
  }
  void Clear() {
    for (const T& item : std::vector<T>(this->_items)) Remove(item);
  }
  bool Contains(const T& item) const { return this->Find(item) != this->end(); }
};

template <class K, class T>
class CollectionUnitModels2 : public ICollectionUnitModels<T> {
 public:
  void AddItem(K key, T model) {
    if (TryGet(key)) throw Framework::DuplicateKeyError();
    _keys.push_back(std::move(key));
    this->Append(std::move(model));
  }
  void RemoveItem(const K& key) {
    const std::ptrdiff_t index = std::ranges::find(_keys, key) - _keys.begin();
    T model = Get(key);
    _keys.erase(_keys.begin() + index);
    this->_items.erase(this->_items.begin() + index);
    this->Removed.Call(std::move(model));
  }
  void Clear() {
    for (std::size_t i = 0; i < this->Count(); ++i) this->Removed.Call((*this)[i]);
    _keys.clear();
    this->_items.clear();
  }

  const T& Get(const K& key) const {
    if (const T* model = TryGet(key)) return *model;
    throw Framework::KeyNotFoundError();
  }
  const T* TryGet(const K& key) const {
    const auto found = std::ranges::find(_keys, key);
    return found == _keys.end() ? nullptr : &this->_items[static_cast<std::size_t>(found - _keys.begin())];
  }
  bool ContainsKey(const K& key) const { return TryGet(key) != nullptr; }

 private:
  std::vector<K> _keys;  // in the order of the models
};

}  // namespace Tools
