#include "Orvane.Framework/Values/ValueStore.h"

#include <algorithm>
#include <bit>

#include "Orvane.Framework/Collections/KeyHash.h"

namespace Framework {
namespace {

// The keys of small maps are compared one by one. Behind the pairs of larger ones lies a table of positions.
std::size_t SlotCount(std::size_t pairCount) {
  return pairCount > 16 ? std::bit_ceil(2 * pairCount) : 0;
}

}  // namespace

ValueStore::Pointer ValueStore::Create(std::size_t capacity) {
  return Pointer(new (::operator new(sizeof(ValueStore) + capacity)) ValueStore(capacity));
}

ValueStore::~ValueStore() {
  for (IValue& value : _owned) {
    if (value._store != this) std::destroy_at(&value);
  }
}

void ValueStore::Destroy() {
  this->~ValueStore();
  ::operator delete(this);
}

IValue ValueStore::Finish(Pointer store, IValue value) {
  if (value._store) static_cast<void>(store.release());
  return value;
}

std::string_view ValueStore::Copy(std::string_view text) {
  if (text.empty()) return {};
  char* const copy = static_cast<char*>(_memory.allocate(text.size(), 1));
  std::ranges::copy(text, copy);
  return {copy, text.size()};
}

IValue* ValueStore::AddPairs(std::size_t count) {
  const std::size_t size = 2 * count * sizeof(IValue) + SlotCount(count) * sizeof(std::uint32_t);
  return static_cast<IValue*>(_memory.allocate(size, alignof(IValue)));
}

void ValueStore::SetMap(IValue* at, ValueKind kind, IValue* pairs, std::size_t count) {
  std::fill_n(reinterpret_cast<std::uint32_t*>(pairs + 2 * count), SlotCount(count), 0);
  std::uint64_t seen = 0;  // in small maps a bit for each hash, which tells most keys apart
  for (std::size_t i = 0; i < count; ++i) {
    const IValue& key = pairs[2 * i];
    if (SlotCount(count) > 0) {
      std::uint32_t& slot = Slot(pairs, count, key);
      if (slot != 0) throw DuplicateKeyError();
      slot = static_cast<std::uint32_t>(2 * i + 1);
    } else {
      const std::uint64_t bit = std::uint64_t{1} << (Hash(key) % 64);
      for (std::size_t j = 0; (seen & bit) != 0 && j < i; ++j) {
        if (pairs[2 * j] == key) throw DuplicateKeyError();
      }
      seen |= bit;
    }
  }
  new (at) IValue(kind, {.Items = pairs}, count, this);
}

const IValue* ValueStore::Find(const IValue& map, const IValue& key) {
  const IValue* const pairs = map._data.Items;
  if (SlotCount(map._size) > 0) {
    const std::uint32_t slot = Slot(pairs, map._size, key);
    return slot == 0 ? nullptr : pairs + slot;
  }
  for (std::size_t i = 0; i < map._size; ++i) {
    if (pairs[2 * i] == key) return pairs + 2 * i + 1;
  }
  return nullptr;
}

// The slot that holds the position of a key's value, or the empty one where it belongs.
std::uint32_t& ValueStore::Slot(const IValue* pairs, std::size_t count, const IValue& key) {
  auto* const slots = const_cast<std::uint32_t*>(reinterpret_cast<const std::uint32_t*>(pairs + 2 * count));
  const std::size_t mask = SlotCount(count) - 1;
  std::size_t i = Hash(key) & mask;
  while (slots[i] != 0 && pairs[slots[i] - 1] != key) i = (i + 1) & mask;
  return slots[i];
}

std::uint64_t ValueStore::Hash(const IValue& key) {
  const KeyHash& hash = KeyHash::Secret();
  if (key._kind == ValueKind::String) return hash(key.Text());
  // Values that are equal have equal bits, but for the two zeros and the many forms of NaN.
  IValue::Data data = key._data;
  if (key._kind == ValueKind::Float || key._kind == ValueKind::Double)
    data.Number = data.Number == data.Number ? data.Number + 0.0 : 0.0;
  return hash(std::bit_cast<std::uint64_t>(data));
}

}  // namespace Framework
