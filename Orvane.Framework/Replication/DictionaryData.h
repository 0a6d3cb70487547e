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

// What dictionaries with the same kind of key share.
//
// Entries lie in slots. A new one takes the slot that was freed last, or else the next behind the others, and they are
// walked and written in the order of the slots. Both sides compare images byte for byte, so this order is part of the
// format.
template <class Serializer>
class BaseDictionaryData : public IData {
 public:
  // Raised after the change; stands for all the entries at once.
  Event<> Cleared;

  int Count() const { return _count; }
  void Clear();
  // Free slots are not saved, so a loaded copy would put its next entries elsewhere. Rules that remove entries call
  // this afterwards, outside any walk; the order stays.
  void CloseFreeSlots();

  void WriteBinary(BinaryWriteStream& stream) const override;
  IValue WriteValue() const override;
  bool TryReadBinary(BinaryReadStream& stream, BinaryForm form) override;
  bool TryReadValue(const IValue& value) override;
  void Observe(DataObserver& observer) override;

  int SkipTo(int position) const;

 protected:
  using KeyView = typename Serializer::View;
  struct Slot {
    typename Serializer::Value Key;
    std::unique_ptr<IData> Item;  // none in a free slot
    int Next;                     // in the bucket, or among the free slots
    std::uint32_t Mark;           // tells which entries a read has met
  };

  BaseDictionaryData(int capacity, Serializer keySerializer) : _capacity(capacity), _keySerializer(keySerializer) {}

  IData* Find(KeyView key) const {
    const int slot = SlotOf(key);
    return slot < 0 ? nullptr : _slots[static_cast<std::size_t>(slot)].Item.get();
  }
  IData& AddItem(KeyView key);
  bool RemoveItem(KeyView key);

  std::vector<Slot> _slots;

 private:
  virtual std::unique_ptr<IData> Build(KeyView key) = 0;
  virtual void RaiseAdded(KeyView key, IData& item) = 0;
  virtual void RaiseRemoved(KeyView key) = 0;
  virtual void ObserveEntries(DataObserver& observer) = 0;

  std::size_t BucketOf(KeyView key) const;
  int SlotOf(KeyView key) const;
  void Rehash(std::size_t bucketCount);
  // The item for a key that was read.
  IData& Receive(KeyView key);
  void RemoveUnmarked();

  std::vector<int> _buckets;  // the first slot of each, or -1; as many as a power of two
  int _capacity;
  int _count = 0;
  int _firstFree = -1;
  std::uint32_t _mark = 0;
  Serializer _keySerializer;
};

// How a dictionary is asked for its keys: by reference for the items of registries, and ...
template <class TKey>
struct DictionaryKey {
  using Serializer = ReferencePrimitiveSerializer;
  using Type = const TKey&;
  static const EnumItem* ToView(Type key) { return &key; }
  static Type FromView(const EnumItem* key) { return static_cast<Type>(*key); }
};
// ... by value for numbers and texts.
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

// Items under keys, each made by the dictionary itself. After the capacity, which bounds what can be written and not
// what can be added, comes what the keys can be:
//
//   DictionaryData<std::int32_t, TileData> Tiles{*this, "tiles", MaxInt, {0, 999}};
//   DictionaryData<std::string, BoolData> Rewards{*this, "rewards", MaxInt, {64}};
//   DictionaryData<BuildingDescription, BuildingData> Buildings{*this, "buildings", 100, metadata.GetBuildings()};
//
//   for (const auto& [index, tile] : user.Tiles) ...
template <class TKey, class TValue>
class DictionaryData : public BaseDictionaryData<typename DictionaryKey<TKey>::Serializer> {
  using Traits = DictionaryKey<TKey>;
  using Serializer = typename Traits::Serializer;
  using Base = BaseDictionaryData<Serializer>;
  using typename Base::KeyView;

 public:
  using Key = typename Traits::Type;
  struct Pair {
    DictionaryData::Key Key;  // a text is there as long as the dictionary doesn't change
    TValue& Value;
  };

  DictionaryData(int capacity, Serializer keySerializer, Factory<TValue, Key> build = {})
      : Base(capacity, keySerializer), _build(std::move(build)) {}
  DictionaryData(CompositeData& record, const char* key, int capacity, Serializer keySerializer,
                 Factory<TValue, Key> build = {})
      : DictionaryData(capacity, keySerializer, std::move(build)) {
    this->Enter(record, key);
  }

  Event<Key, TValue&> Added;
  Event<Key> Removed;

  // A key that is there already throws a DuplicateKeyError.
  TValue& Add(Key key) { return static_cast<TValue&>(this->AddItem(Traits::ToView(key))); }
  bool Remove(Key key) { return this->RemoveItem(Traits::ToView(key)); }

  bool ContainsKey(Key key) const { return TryGetValue(key) != nullptr; }
  TValue* TryGetValue(Key key) const { return static_cast<TValue*>(this->Find(Traits::ToView(key))); }
  TValue& operator[](Key key) const {
    if (TValue* value = TryGetValue(key)) return *value;
    throw KeyNotFoundError();
  }

  PositionIterator<const DictionaryData> begin() const { return PositionIterator(*this); }
  std::default_sentinel_t end() const { return {}; }
  Pair Entry(int position) const {
    const auto& slot = this->_slots[static_cast<std::size_t>(position)];
    return {Traits::FromView(slot.Key), static_cast<TValue&>(*slot.Item)};
  }

 private:
  std::unique_ptr<IData> Build(KeyView key) override { return _build(Traits::FromView(key)); }
  void RaiseAdded(KeyView key, IData& item) override { Added.Raise(Traits::FromView(key), static_cast<TValue&>(item)); }
  void RaiseRemoved(KeyView key) override { Removed.Raise(Traits::FromView(key)); }
  void ObserveEntries(DataObserver& observer) override {
    observer.Hold(Added.Listen(
        {&observer, [](void* watching, Key, TValue& item) { static_cast<DataObserver*>(watching)->OnAdded(item); }}));
    observer.Watch(Removed);
  }

  Factory<TValue, Key> _build;
};

extern template class BaseDictionaryData<NumberPrimitiveSerializer<std::int32_t>>;
extern template class BaseDictionaryData<NumberPrimitiveSerializer<std::int64_t>>;
extern template class BaseDictionaryData<StringPrimitiveSerializer>;
extern template class BaseDictionaryData<ReferencePrimitiveSerializer>;

}  // namespace Framework::Replication
