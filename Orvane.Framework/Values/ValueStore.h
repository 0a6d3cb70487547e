#pragma once

#include <atomic>
#include <memory>
#include <memory_resource>

#include "Orvane.Framework/Values/Value.h"

// The memory in which an IValue keeps its texts, lists and maps. Only functions that make values need to know it, such
// as ListValue and MessagePackDecoder. They fill a store once, and never change it afterwards:
//
//   ValueStore::Pointer store = ValueStore::Create(size);
//   IValue* const items = store->AddItems(2);
//   ValueStore::SetInteger(items, ValueKind::Int, 3);
//   store->SetText(items + 1, ValueKind::String, store->Copy("three"));
//   IValue list;
//   store->SetList(&list, items, 2);
//   return ValueStore::LetValueOwn(std::move(store), std::move(list));
//
// All values of a server's answer lie in one store. It counts the IValues outside that use it, such as copies, and is
// freed as a whole when none is left.
namespace Framework {

class ValueStore {
 public:
  // Lets a std::unique_ptr release its reference to the store, instead of deleting the store.
  struct Releaser {
    void operator()(ValueStore* store) const { store->Release(); }
  };
  using Pointer = std::unique_ptr<ValueStore, Releaser>;

  // If more than `capacity` bytes are needed, the store takes further memory.
  static Pointer Create(std::size_t capacity);

  void Retain() { _references.fetch_add(1, std::memory_order_relaxed); }
  void Release() {
    if (_references.fetch_sub(1, std::memory_order_acq_rel) == 1) Destroy();
  }

  std::string_view Copy(std::string_view text);
  // Return memory for the items of a list, or for the keys and values of a map, which alternate. Set each of them.
  IValue* AddItems(std::size_t count) {
    return static_cast<IValue*>(_memory.allocate(count * sizeof(IValue), alignof(IValue)));
  }
  IValue* AddPairs(std::size_t count);

  // Each of these functions makes a value at the address `at`. SetText, SetList and SetMap don't copy the text or the
  // items, which must lie in this store already.
  static void SetInteger(IValue* at, ValueKind kind, std::int64_t value) { new (at) IValue(kind, {.Integer = value}); }
  static void SetNumber(IValue* at, ValueKind kind, double value) { new (at) IValue(kind, {.Number = value}); }
  void SetText(IValue* at, ValueKind kind, std::string_view text) {
    new (at) IValue(kind, {.Text = text.data()}, text.size(), this);
  }
  void SetList(IValue* at, const IValue* items, std::size_t count) {
    new (at) IValue(ValueKind::List, {.Items = items}, count, this);
  }
  // The pairs must come from AddPairs. Throws a DuplicateKeyError if a key comes twice.
  void SetMap(IValue* at, ValueKind kind, IValue* pairs, std::size_t pairCount);

  static const IValue* Find(const IValue& map, const IValue& key);

  // Items that were moved into this store may still keep their texts and lists in other stores. KeepStoresOf makes
  // these stores exist at least as long as this one.
  void KeepStoresOf(std::span<IValue> items) { _movedHere = items; }
  // From now on, the store exists as long as somebody uses this value or a copy of it.
  static IValue LetValueOwn(Pointer store, IValue value);

 private:
  explicit ValueStore(std::size_t capacity) : _memory(this + 1, capacity) {}
  ~ValueStore();
  void Destroy();

  static void FillTable(const IValue* pairs, std::size_t count);
  static void CheckKeys(const IValue* pairs, std::size_t count);
  static std::uint32_t* Table(const IValue* pairs, std::size_t count);
  static std::uint32_t& Slot(const IValue* pairs, std::size_t count, const IValue& key);
  static std::uint64_t Hash(const IValue& key);

  std::atomic<std::uint32_t> _references = 1;
  std::pmr::monotonic_buffer_resource _memory;
  std::span<IValue> _movedHere;
};

}  // namespace Framework
