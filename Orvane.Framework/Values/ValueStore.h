#pragma once

#include <atomic>
#include <memory>
#include <memory_resource>

#include "Orvane.Framework/Values/Value.h"

// The memory behind values, for those who make them: filled once, then shared and freed as a whole. Values in a store
// refer to it without being counted; copies outside count.
namespace Framework {

class ValueStore {
 public:
  struct Releaser {
    void operator()(ValueStore* store) const { store->Release(); }
  };
  using Pointer = std::unique_ptr<ValueStore, Releaser>;

  // The first bytes come in one piece with the store; more are added as needed.
  static Pointer Create(std::size_t capacity);

  void Retain() { _references.fetch_add(1, std::memory_order_relaxed); }
  void Release() {
    if (_references.fetch_sub(1, std::memory_order_acq_rel) == 1) Destroy();
  }

  std::string_view Copy(std::string_view text);
  // Room for the items of a list, or for the keys and values of a map by turns. Each has to be set.
  IValue* AddItems(std::size_t count) {
    return static_cast<IValue*>(_memory.allocate(count * sizeof(IValue), alignof(IValue)));
  }
  IValue* AddPairs(std::size_t count);

  static void SetInteger(IValue* at, ValueKind kind, std::int64_t value) { new (at) IValue(kind, {.Integer = value}); }
  static void SetNumber(IValue* at, ValueKind kind, double value) { new (at) IValue(kind, {.Number = value}); }
  void SetText(IValue* at, ValueKind kind, std::string_view text) {
    new (at) IValue(kind, {.Text = text.data()}, text.size(), this);
  }
  void SetList(IValue* at, const IValue* items, std::size_t count) {
    new (at) IValue(ValueKind::List, {.Items = items}, count, this);
  }
  // Throws a DuplicateKeyError for a key that comes twice.
  void SetMap(IValue* at, ValueKind kind, IValue* pairs, std::size_t count);

  // The value under a key of a map; null when there is none.
  static const IValue* Find(const IValue& map, const IValue& key);

  // For items that may refer to other stores: those are let go with this one.
  void Own(std::span<IValue> items) { _owned = items; }
  // The value that everything was made for, to be used outside.
  static IValue Finish(Pointer store, IValue value);

 private:
  explicit ValueStore(std::size_t capacity) : _memory(this + 1, capacity) {}
  ~ValueStore();
  void Destroy();

  static std::uint64_t Hash(const IValue& key);
  static std::uint32_t& Slot(const IValue* pairs, std::size_t count, const IValue& key);

  std::atomic<std::uint32_t> _references = 1;
  std::pmr::monotonic_buffer_resource _memory;
  std::span<IValue> _owned;
};

}  // namespace Framework
