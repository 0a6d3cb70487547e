#include "Orvane.Framework/Replication/DictionaryData.h"

#include "Orvane.Framework/Collections/KeyHash.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {

template <class Serializer>
std::size_t BaseDictionaryData<Serializer>::BucketOf(KeyView key) const {
  return KeyHash::Secret()(key) & (_buckets.size() - 1);
}

template <class Serializer>
int BaseDictionaryData<Serializer>::SlotOf(KeyView key) const {
  if (_buckets.empty()) return -1;
  int slot = _buckets[BucketOf(key)];
  while (slot >= 0 && _slots[static_cast<std::size_t>(slot)].Key != key) {
    slot = _slots[static_cast<std::size_t>(slot)].Next;
  }
  return slot;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::Rehash(std::size_t bucketCount) {
  _buckets.assign(bucketCount, -1);
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    if (_slots[i].Item) _slots[i].Next = std::exchange(_buckets[BucketOf(_slots[i].Key)], static_cast<int>(i));
  }
}

template <class Serializer>
IData& BaseDictionaryData<Serializer>::AddItem(KeyView key) {
  KeepRemoved keep;
  std::unique_ptr<IData> built = Build(key);
  if (Find(key)) throw DuplicateKeyError();

  int index = _firstFree;
  if (index >= 0) {
    _firstFree = _slots[static_cast<std::size_t>(index)].Next;
  } else {
    index = static_cast<int>(_slots.size());
    if (_slots.size() == _buckets.size()) Rehash(std::max<std::size_t>(4, 2 * _buckets.size()));
    _slots.emplace_back();
  }
  Slot& slot = _slots[static_cast<std::size_t>(index)];
  slot.Key = key;
  slot.Item = std::move(built);
  slot.Next = std::exchange(_buckets[BucketOf(key)], index);
  slot.Mark = _mark;
  ++_count;

  IData& item = *slot.Item;
  RaiseAdded(key, item);
  return item;
}

template <class Serializer>
bool BaseDictionaryData<Serializer>::RemoveItem(KeyView key) {
  const int index = SlotOf(key);
  if (index < 0) return false;
  Slot& slot = _slots[static_cast<std::size_t>(index)];
  int* link = &_buckets[BucketOf(key)];
  while (*link != index) link = &_slots[static_cast<std::size_t>(*link)].Next;
  *link = std::exchange(slot.Next, std::exchange(_firstFree, index));
  --_count;

  KeepRemoved keep;
  keep.Take(std::move(slot.Item));
  const auto removed = std::move(slot.Key);  // the key given may be a view of the slot's
  RaiseRemoved(removed);
  return true;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::Clear() {
  if (_count == 0) return;
  KeepRemoved keep;
  for (Slot& slot : _slots) {
    if (slot.Item) keep.Take(std::move(slot.Item));
  }
  _slots.clear();
  _buckets.assign(_buckets.size(), -1);
  _firstFree = -1;
  _count = 0;
  Cleared.Raise();
}

template <class Serializer>
void BaseDictionaryData<Serializer>::CloseFreeSlots() {
  std::erase_if(_slots, [](const Slot& slot) { return !slot.Item; });
  _firstFree = -1;
  Rehash(_buckets.size());
}

template <class Serializer>
int BaseDictionaryData<Serializer>::SkipTo(int position) const {
  for (auto i = static_cast<std::size_t>(position); i < _slots.size(); ++i) {
    if (_slots[i].Item) return static_cast<int>(i);
  }
  return -1;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::WriteBinary(BinaryWriteStream& stream) const {
  stream.WriteInt(_count, 0, _capacity);
  for (const Slot& slot : _slots) {
    if (!slot.Item) continue;
    _keySerializer.WriteBinary(slot.Key, stream);
    slot.Item->WriteBinary(stream);
  }
}

template <class Serializer>
IValue BaseDictionaryData<Serializer>::WriteValue() const {
  if (_count == 0) return NullValue();
  std::vector<std::pair<IValue, IValue>> pairs;
  pairs.reserve(static_cast<std::size_t>(_count));
  for (const Slot& slot : _slots) {
    if (slot.Item) pairs.emplace_back(_keySerializer.WriteValue(slot.Key), slot.Item->WriteValue());
  }
  return MapValue(std::move(pairs));
}

template <class Serializer>
IData& BaseDictionaryData<Serializer>::Receive(KeyView key) {
  const int slot = SlotOf(key);
  if (slot < 0) return AddItem(key);
  _slots[static_cast<std::size_t>(slot)].Mark = _mark;
  return *_slots[static_cast<std::size_t>(slot)].Item;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::RemoveUnmarked() {
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    if (_slots[i].Item && _slots[i].Mark != _mark) RemoveItem(_slots[i].Key);
  }
}

template <class Serializer>
bool BaseDictionaryData<Serializer>::TryReadBinary(BinaryReadStream& stream, BinaryForm form) {
  int count;
  KeyView key;
  if (form == BinaryForm::Delta) {
    if (!TryReadCount(stream, _capacity, count)) return false;
    for (; count > 0; --count) {
      if (!_keySerializer.TryReadBinary(stream, key)) return false;
      RemoveItem(key);
    }
  }
  if (!TryReadCount(stream, _capacity, count)) return false;
  ++_mark;
  for (; count > 0; --count) {
    if (!_keySerializer.TryReadBinary(stream, key) || !Receive(key).TryReadBinary(stream, form)) return false;
  }
  if (form == BinaryForm::Image) RemoveUnmarked();
  return true;
}

template <class Serializer>
bool BaseDictionaryData<Serializer>::TryReadValue(const IValue& value) {
  std::span<const IValue> items;
  if (value.TryAsList(items) && items.size() % 2 != 0) return false;
  ++_mark;
  int room = _capacity;
  for (const auto& [rawKey, rawItem] : value.TryAsMap()) {
    typename Serializer::Value key;
    if (!_keySerializer.TryReadValue(rawKey, key)) return false;
    // What is past a bound could not be written again, as in numbers.
    if constexpr (requires { _keySerializer.MaxValue; }) {
      if (key < _keySerializer.MinValue || key > _keySerializer.MaxValue) continue;
    }
    if (room-- <= 0) break;
    if (!Receive(key).TryReadValue(rawItem)) return false;
  }
  RemoveUnmarked();
  return true;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::Observe(DataObserver& observer) {
  for (int i = SkipTo(0); i >= 0; i = SkipTo(i + 1)) _slots[static_cast<std::size_t>(i)].Item->Observe(observer);
  ObserveEntries(observer);
  observer.Watch(Cleared);
}

template class BaseDictionaryData<NumberPrimitiveSerializer<std::int32_t>>;
template class BaseDictionaryData<NumberPrimitiveSerializer<std::int64_t>>;
template class BaseDictionaryData<StringPrimitiveSerializer>;
template class BaseDictionaryData<ReferencePrimitiveSerializer>;

}  // namespace Framework::Replication
