#include "Orvane.Framework/Values/ValueStore.h"

#include <algorithm>
#include <bit>

#include "Orvane.Framework/Collections/KeyHash.h"

namespace Framework {
namespace {

// A large map has a hash table, which lies in memory behind its pairs. In a small one, it is faster to compare all
// keys.
bool HasTable(std::size_t pairCount) {
  return pairCount > 16;
}

// The number of slots is a power of two, and at least half of them stay empty.
std::size_t SlotCount(std::size_t pairCount) {
  return HasTable(pairCount) ? std::bit_ceil(2 * pairCount) : 0;
}

}  // namespace

ValueStore::Pointer ValueStore::Create(std::size_t capacity) {
  void* const memory = ::operator new(sizeof(ValueStore) + capacity);
  return Pointer(new (memory) ValueStore(capacity));
}

// Values in this store may keep their texts and lists in other stores, which are released here.
ValueStore::~ValueStore() {
  for (IValue& value : _movedHere) {
    const bool isElsewhere = value._store != this;  // values in this store hold no reference to it
    if (isElsewhere) std::destroy_at(&value);
  }
}

void ValueStore::Destroy() {
  this->~ValueStore();
  ::operator delete(this);
}

IValue ValueStore::LetValueOwn(Pointer store, IValue value) {
  // A text, list or map needs the store, and frees it later. So `release` takes the store away from the pointer, which
  // would free it now. A plain number doesn't need the store, which is then freed at the end of this function.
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
  const std::size_t pairsSize = 2 * count * sizeof(IValue);
  const std::size_t tableSize = SlotCount(count) * sizeof(std::uint32_t);
  return static_cast<IValue*>(_memory.allocate(pairsSize + tableSize, alignof(IValue)));
}

// Makes a map at the address `at`. In `pairs`, keys and values alternate. Behind them, AddPairs has left room for the
// hash table of a large map.
void ValueStore::SetMap(IValue* at, ValueKind kind, IValue* pairs, std::size_t pairCount) {
  // Both functions refuse a key that comes twice. A small map needs no hash table, because comparing its keys is
  // faster.
  if (HasTable(pairCount)) {
    FillTable(pairs, pairCount);
  } else {
    CheckKeys(pairs, pairCount);
  }
  new (at) IValue(kind, {.Items = pairs}, pairCount, this);
}

// Makes the hash table of a large map, which lies in memory right behind the pairs.
void ValueStore::FillTable(const IValue* pairs, std::size_t count) {
  std::fill_n(Table(pairs, count), SlotCount(count), 0);
  for (std::size_t i = 0; i < count; ++i) {
    std::uint32_t& slot = Slot(pairs, count, pairs[2 * i]);  // an empty one, unless the key came before
    if (slot != 0) throw DuplicateKeyError();
    slot = static_cast<std::uint32_t>(2 * i + 1);  // where the value lies in `pairs`, right behind its key
  }
}

// This is inlined for speed, because a message often has many small maps.
[[gnu::always_inline]] inline void ValueStore::CheckKeys(const IValue* pairs, std::size_t count) {
  // Comparing each key with all others would take long. So each key sets one of 64 bits, which depends on its hash. If
  // the bit was set already, an earlier key may be equal, and only then the key is compared with the earlier ones.
  std::uint64_t seenBits = 0;
  for (std::size_t i = 0; i < count; ++i) {
    const IValue& key = pairs[2 * i];
    const std::uint64_t bit = std::uint64_t{1} << (Hash(key) % 64);
    const bool maybeRepeated = (seenBits & bit) != 0;
    if (maybeRepeated) {
      for (std::size_t j = 0; j < i; ++j) {
        if (pairs[2 * j] == key) throw DuplicateKeyError();
      }
    }
    seenBits |= bit;
  }
}

// In the map's memory, keys and values alternate.
const IValue* ValueStore::Find(const IValue& map, const IValue& key) {
  const IValue* const pairs = map._data.Items;
  if (HasTable(map._size)) {
    const std::uint32_t slot = Slot(pairs, map._size, key);  // the value's position, or 0 if the map lacks the key
    return slot == 0 ? nullptr : pairs + slot;
  }
  for (std::size_t i = 0; i < map._size; ++i) {
    if (pairs[2 * i] == key) return &pairs[2 * i + 1];
  }
  return nullptr;
}

// Each slot of the hash table has the position of a value among the pairs, or 0 if it is empty. No value has the
// position 0, because the first key lies there.
std::uint32_t* ValueStore::Table(const IValue* pairs, std::size_t count) {
  return const_cast<std::uint32_t*>(reinterpret_cast<const std::uint32_t*>(pairs + 2 * count));
}

// Returns the slot that leads to the value of this key or, if there is none, the empty slot into which the key belongs.
std::uint32_t& ValueStore::Slot(const IValue* pairs, std::size_t count, const IValue& key) {
  std::uint32_t* const slots = Table(pairs, count);
  // A slot says where a value lies in `pairs`, right behind its key. It is 0 if it is empty.
  const auto hasOtherKey = [&](std::uint32_t slot) { return slot != 0 && pairs[slot - 1] != key; };

  // The hash says where a key belongs. If another key has that slot, the next one is tried, and after the last slot
  // comes the first.
  const std::size_t mask = SlotCount(count) - 1;
  std::size_t place = Hash(key) & mask;
  while (hasOtherKey(slots[place])) place = (place + 1) & mask;
  return slots[place];
}

std::uint64_t ValueStore::Hash(const IValue& key) {
  const KeyHash& hash = KeyHash::Secret();
  if (key._kind == ValueKind::String) return hash(key.Text());

  // Equal keys must get the same hash. Most values are equal only if all their bits are equal. But 0.0 equals -0.0, and
  // all forms of NaN count as equal here. So all of these get the bits of 0.0.
  IValue::Data data = key._data;
  if (key._kind == ValueKind::Float || key._kind == ValueKind::Double) {
    const bool isNan = data.Number != data.Number;
    data.Number = isNan ? 0.0 : data.Number + 0.0;  // -0.0 + 0.0 is 0.0
  }
  return hash(std::bit_cast<std::uint64_t>(data));
}

}  // namespace Framework
