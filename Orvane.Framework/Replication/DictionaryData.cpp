#include "Orvane.Framework/Replication/DictionaryData.h"

#include "Orvane.Framework/Collections/KeyHash.h"
#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {

template <class Serializer>
std::size_t BaseDictionaryData<Serializer>::BucketOf(KeyView key) const {
  return KeyHash::Secret()(key) & (_buckets.size() - 1);  // the remainder, because the size is a power of two
}

template <class Serializer>
int BaseDictionaryData<Serializer>::SlotOf(KeyView key) const {
  if (_buckets.empty()) return -1;
  int index = _buckets[BucketOf(key)];
  while (index >= 0 && SlotAt(index).Key != key) index = SlotAt(index).Next;
  return index;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::PutIntoBucket(int index) {
  Slot& slot = SlotAt(index);
  int& first = _buckets[BucketOf(slot.Key)];
  slot.Next = first;
  first = index;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::Rehash(std::size_t bucketCount) {
  _buckets.assign(bucketCount, -1);
  for (int i = 0; i < std::ssize(_slots); ++i) {
    if (SlotAt(i).Item) PutIntoBucket(i);
  }
}

template <class Serializer>
int BaseDictionaryData<Serializer>::TakeSlot() {
  if (_firstFree >= 0) {
    const int index = _firstFree;
    _firstFree = SlotAt(index).Next;
    return index;
  }

  // There are at least as many buckets as slots, so most buckets have only one entry. That makes it fast to find a key.
  const bool needsMoreBuckets = _slots.size() == _buckets.size();
  if (needsMoreBuckets) Rehash(std::max<std::size_t>(4, 2 * _buckets.size()));
  _slots.emplace_back();
  return static_cast<int>(_slots.size()) - 1;
}

template <class Serializer>
IData& BaseDictionaryData<Serializer>::AddItem(KeyView key) {
  KeepRemoved keep;  // a handler of Added may remove the item, which the next handler still gets
  std::unique_ptr<IData> item = Build(key);
  if (Find(key)) throw DuplicateKeyError();  // checked only now, for Build may add entries itself

  const int index = TakeSlot();
  Slot& slot = SlotAt(index);
  slot.Key = key;
  slot.Item = std::move(item);
  slot.Mark = _mark;  // if data is being read, this entry comes from there, so RemoveUnmarked must keep it
  PutIntoBucket(index);
  ++_count;

  IData& added = *slot.Item;  // handlers may change the slots, but the item stays where it is
  RaiseAdded(key, added);
  return added;
}

template <class Serializer>
bool BaseDictionaryData<Serializer>::RemoveItem(KeyView key) {
  const int index = SlotOf(key);
  if (index < 0) return false;
  Slot& slot = SlotAt(index);

  // The slots of a bucket form a chain. Find the link that leads to this slot, and let it lead to the following one.
  int* link = &_buckets[BucketOf(key)];
  while (*link != index) link = &SlotAt(*link).Next;
  *link = slot.Next;

  slot.Next = _firstFree;
  _firstFree = index;
  --_count;

  // Functions further up the call stack may still use the item. So Take gives it to the first KeepRemoved that was made
  // on this thread, which is up there. Only if there is none, `keep` itself is the first.
  KeepRemoved keep;
  keep.Take(std::move(slot.Item));
  const auto removed = std::move(slot.Key);  // `key` may refer to the text in this slot, which a handler can overwrite
  RaiseRemoved(removed);
  return true;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::Clear() {
  if (_count == 0) return;
  // Functions further up the call stack may still use an item. So Take gives the items to the first KeepRemoved that
  // was made on this thread, which is up there. Only if there is none, `keep` itself is the first.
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
  Rehash(_buckets.size());  // the entries have other slots now
}

template <class Serializer>
int BaseDictionaryData<Serializer>::SkipTo(int position) const {
  for (int i = position; i < std::ssize(_slots); ++i) {
    if (SlotAt(i).Item) return i;
  }
  return -1;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::WriteBinary(BinaryWriteStream& stream) const {
  stream.WriteInt(_count, 0, _capacity);
  for (const Slot& slot : _slots) {
    if (!slot.Item) continue;  // a free slot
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

// Called for each key in the data that is being read. Marks the entry, so that RemoveUnmarked can remove all others.
template <class Serializer>
IData& BaseDictionaryData<Serializer>::Receive(KeyView key) {
  const int index = SlotOf(key);
  if (index < 0) return AddItem(key);  // this marks the new entry too
  Slot& slot = SlotAt(index);
  slot.Mark = _mark;
  return *slot.Item;
}

// Removes the entries that were not in the data just read.
template <class Serializer>
void BaseDictionaryData<Serializer>::RemoveUnmarked() {
  // A handler of Removed may add or remove other entries, so the number of slots is looked up again in each step.
  for (int i = 0; i < std::ssize(_slots); ++i) {
    const Slot& slot = SlotAt(i);
    if (slot.Item && slot.Mark != _mark) RemoveItem(slot.Key);
  }
}

// A delta, which has only what has changed, begins with the keys of the entries that don't exist any more.
template <class Serializer>
bool BaseDictionaryData<Serializer>::TryReadRemovedKeys(BinaryReadStream& stream) {
  int count;
  if (!TryReadCount(stream, _capacity, count)) return false;
  for (int i = 0; i < count; ++i) {
    KeyView key;
    if (!_keySerializer.TryReadBinary(stream, key)) return false;
    RemoveItem(key);
  }
  return true;
}

// Entries that exist already are changed, and not replaced, so code that uses them can go on.
template <class Serializer>
bool BaseDictionaryData<Serializer>::TryReadBinary(BinaryReadStream& stream, BinaryForm form) {
  if (form == BinaryForm::Delta && !TryReadRemovedKeys(stream)) return false;

  int count;
  if (!TryReadCount(stream, _capacity, count)) return false;
  ++_mark;  // Receive marks the entries that are in the data with this number
  for (int i = 0; i < count; ++i) {
    KeyView key;
    if (!_keySerializer.TryReadBinary(stream, key)) return false;
    if (!Receive(key).TryReadBinary(stream, form)) return false;
  }

  // An image has all entries. So if it doesn't have an entry, the entry doesn't exist any more. A delta has only the
  // entries that have changed, so the others stay.
  if (form == BinaryForm::Image) RemoveUnmarked();
  return true;
}

// The value is a map, or a list in which keys and items alternate. Entries that it lacks are removed. Any other value,
// such as null, counts as an empty map.
template <class Serializer>
bool BaseDictionaryData<Serializer>::TryReadValue(const IValue& value) {
  std::span<const IValue> items;
  const bool lacksLastItem = value.TryAsList(items) && items.size() % 2 != 0;
  if (lacksLastItem) return false;

  ++_mark;  // Receive marks the entries that are in the value with this number
  int room = _capacity;
  for (const auto& [rawKey, rawItem] : value.TryAsMap()) {  // also makes pairs of the items of a list
    typename Serializer::Value key;
    if (!_keySerializer.TryReadValue(rawKey, key)) return false;

    // An update of the configuration can lower the bounds of stored data. Keys that are now out of their bounds are
    // left out, and so are the last entries if there are too many: otherwise, the data couldn't be written any more.
    if constexpr (requires { _keySerializer.MaxValue; }) {
      const bool isInBounds = key >= _keySerializer.MinValue && key <= _keySerializer.MaxValue;
      if (!isInBounds) continue;
    }
    if (room <= 0) break;
    --room;

    if (!Receive(key).TryReadValue(rawItem)) return false;  // Receive adds the entry if there is none
  }
  RemoveUnmarked();
  return true;
}

template <class Serializer>
void BaseDictionaryData<Serializer>::Observe(DataObserver& observer) {
  for (int i = SkipTo(0); i >= 0; i = SkipTo(i + 1)) SlotAt(i).Item->Observe(observer);
  ObserveEntries(observer);
  observer.Watch(Cleared);
}

template class BaseDictionaryData<NumberPrimitiveSerializer<std::int32_t>>;
template class BaseDictionaryData<NumberPrimitiveSerializer<std::int64_t>>;
template class BaseDictionaryData<StringPrimitiveSerializer>;
template class BaseDictionaryData<ReferencePrimitiveSerializer>;

}  // namespace Framework::Replication
