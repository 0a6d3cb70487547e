#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Framework/Replication/Factory.h"
#include "Orvane.Framework/Replication/PositionIterator.h"
#include "Orvane.Framework/Replication/PrimitiveSerializers.h"

namespace Framework::Replication {

// The part of DictionaryData that is the same for all types of items. There is one class for each type of key.
//
// It is a hash table. All entries lie in one row of slots, and are visited and written in the order of these slots. A
// removed entry leaves a free slot, and the next new entry takes the slot that was freed last. For example, the order
// is a, d, c after adding "a", "b" and "c", removing "b" and adding "d".
//
// Client and server must have the same order, because the same entries in another order give another image.
template <class Serializer>
class BaseDictionaryData : public IData {
 public:
  // Raised after Clear has removed all entries. Removed isn't raised for them.
  Event<> Cleared;

  int Count() const { return _count; }
  void Clear();
  // Moves the entries together, so that no free slot is left. Their order stays.
  //
  // The game's rules call this after they have removed tiles or timers. Otherwise, the server and a client that has
  // just loaded the data would put the next entry into different slots, because free slots are neither stored nor sent.
  // Don't call this while you go through the dictionary.
  void CloseFreeSlots();

  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& value) override;
  void Observe(DataObserver& observer) override;

  // For PositionIterator: returns the first slot from this position on that isn't free, or -1 if there is none.
  int SkipTo(int position) const;

 protected:
  using KeyView = typename Serializer::View;
  struct Slot {
    typename Serializer::Value Key;
    std::unique_ptr<IData> Item;  // null if the slot is free
    int Next;                     // the next slot of the same bucket; in a free slot, the next free one; -1 for none
    std::uint32_t Mark;           // equals _mark if the entry is in the data that is being read, or was read last
  };

  BaseDictionaryData(int capacity, Serializer keySerializer) : _capacity(capacity), _keySerializer(keySerializer) {}

  IData* Find(KeyView key) const {
    const int slot = SlotOf(key);
    return slot < 0 ? nullptr : SlotAt(slot).Item.get();
  }
  // Throws a DuplicateKeyError if the key exists already.
  IData& AddItem(KeyView key);
  bool RemoveItem(KeyView key);  // false if there is no such key

  const Slot& SlotAt(int index) const { return _slots[static_cast<std::size_t>(index)]; }
  Slot& SlotAt(int index) { return _slots[static_cast<std::size_t>(index)]; }

 private:
  // DictionaryData implements these functions, because only it knows the type of the items.
  virtual std::unique_ptr<IData> Build(KeyView key) = 0;
  virtual void RaiseAdded(KeyView key, IData& item) = 0;
  virtual void RaiseRemoved(KeyView key) = 0;
  virtual void ObserveEntries(DataObserver& observer) = 0;

  std::size_t BucketOf(KeyView key) const;
  int SlotOf(KeyView key) const;
  int TakeSlot();
  void PutIntoBucket(int index);
  void Rehash(std::size_t bucketCount);
  bool TryReadRemovedKeys(BinaryReadStream& stream);
  IData& Receive(KeyView key);
  void RemoveUnmarked();

  std::vector<Slot> _slots;
  // To find a key fast, entries are spread over buckets by the hash of their key. Each bucket has the number of its
  // first slot, or -1 if it is empty; Slot::Next leads to the others. The number of buckets is a power of two.
  std::vector<int> _buckets;
  int _capacity;
  int _count = 0;
  int _firstFree = -1;      // the slot that was freed last, or -1 if none is free
  std::uint32_t _mark = 0;  // the number of the current read
  Serializer _keySerializer;
};

// How a dictionary passes its keys to callers: items of a registry (Enum.h) by reference.
template <class TKey>
struct DictionaryKey {
  using Serializer = ReferencePrimitiveSerializer;
  using Type = const TKey&;
  static const EnumItem* ToView(Type key) { return &key; }
  static Type FromView(const EnumItem* key) { return static_cast<Type>(*key); }
};
// Numbers and texts are passed by value.
template <class TKey, class TSerializer>
struct PlainDictionaryKey {
  using Serializer = TSerializer;
  using Type = TKey;
  static Type ToView(Type key) { return key; }
  static Type FromView(Type key) { return key; }
};
template <>
struct DictionaryKey<std::int32_t> : PlainDictionaryKey<std::int32_t, NumberPrimitiveSerializer<std::int32_t>> {};
template <>
struct DictionaryKey<std::int64_t> : PlainDictionaryKey<std::int64_t, NumberPrimitiveSerializer<std::int64_t>> {};
template <>
struct DictionaryKey<std::string> : PlainDictionaryKey<std::string_view, StringPrimitiveSerializer> {};

// A dictionary in the data tree. Its keys are numbers, texts or the items of a registry (Enum.h). It makes its items by
// itself; Add returns the new one:
//
//   DictionaryData<std::int32_t, TileData> Tiles{*this, "tiles", MaxInt, {0, 999}};  // the keys are 0 to 999
//   DictionaryData<std::string, BoolData> Rewards{*this, "rewards", MaxInt, {64}};   // they have up to 64 characters
//   DictionaryData<BuildingDescription, BuildingData> Buildings{*this, "buildings", 100, metadata.GetBuildings()};
//
//   user.Rewards.Add("first_win").SetValue(true);
//   for (const auto& [index, tile] : user.Tiles) ...
//
// The number after the dictionary's own key is its capacity. It can have more items, but then WriteBinary throws an
// error.
template <class TKey, class TValue>
class DictionaryData : public BaseDictionaryData<typename DictionaryKey<TKey>::Serializer> {
  using Traits = DictionaryKey<TKey>;
  using Serializer = typename Traits::Serializer;
  using Base = BaseDictionaryData<Serializer>;
  using typename Base::KeyView;

 public:
  using Key = typename Traits::Type;
  struct Pair {
    DictionaryData::Key Key;  // if it's a text, it must not be used after the dictionary has changed
    TValue& Value;
  };

  DictionaryData(int capacity, Serializer keySerializer, Factory<TValue, Key> build = {})
      : Base(capacity, keySerializer), _build(std::move(build)) {}
  DictionaryData(CompositeData& record, const char* key, int capacity, Serializer keySerializer,
                 Factory<TValue, Key> build = {})
      : DictionaryData(capacity, keySerializer, std::move(build)) {
    this->Enter(record, key);
  }

  // Removed is raised after the item was removed, so its handlers only get the key.
  Event<Key, TValue&> Added;
  Event<Key> Removed;

  // Throws a DuplicateKeyError if the key exists already.
  TValue& Add(Key key) { return static_cast<TValue&>(this->AddItem(Traits::ToView(key))); }
  bool Remove(Key key) { return this->RemoveItem(Traits::ToView(key)); }  // false if there is no such key

  bool ContainsKey(Key key) const { return TryGetValue(key) != nullptr; }
  TValue* TryGetValue(Key key) const { return static_cast<TValue*>(this->Find(Traits::ToView(key))); }
  TValue& operator[](Key key) const {
    if (TValue* value = TryGetValue(key)) return *value;
    throw KeyNotFoundError();
  }

  PositionIterator<const DictionaryData> begin() const { return PositionIterator(*this); }
  std::default_sentinel_t end() const { return {}; }
  Pair Entry(int position) const {
    const auto& slot = this->SlotAt(position);
    return {Traits::FromView(slot.Key), static_cast<TValue&>(*slot.Item)};
  }

 private:
  std::unique_ptr<IData> Build(KeyView key) override { return _build(Traits::FromView(key)); }
  void RaiseAdded(KeyView key, IData& item) override { Added.Raise(Traits::FromView(key), static_cast<TValue&>(item)); }
  void RaiseRemoved(KeyView key) override { Removed.Raise(Traits::FromView(key)); }
  void ObserveEntries(DataObserver& observer) override {
    const auto onAdded = [](void* watching, Key, TValue& item) { static_cast<DataObserver*>(watching)->OnAdded(item); };
    observer.Hold(Added.Listen({&observer, onAdded}));
    observer.Watch(Removed);
  }

  Factory<TValue, Key> _build;
};

extern template class BaseDictionaryData<NumberPrimitiveSerializer<std::int32_t>>;
extern template class BaseDictionaryData<NumberPrimitiveSerializer<std::int64_t>>;
extern template class BaseDictionaryData<StringPrimitiveSerializer>;
extern template class BaseDictionaryData<ReferencePrimitiveSerializer>;

}  // namespace Framework::Replication
