#include "Orvane.Framework/Replication/Enum.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "Orvane.Framework/Collections/KeyHash.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Framework::Replication {
namespace {

std::uint32_t HashOf(std::string_view id) {
  return static_cast<std::uint32_t>(KeyHash::Secret()(id));
}

}  // namespace

EnumItem::EnumItem(std::string id, EnumRegistry& registry) : _id(std::move(id)), _index(registry.Count()) {
  registry.Add(*this);
}

// Returns the position of the slot that has this id or, if there is none, of the free slot into which the id belongs.
std::size_t EnumRegistry::PlaceOf(std::string_view id, std::uint32_t hash) const {
  const auto hasOtherId = [&](const Slot& slot) {
    if (slot.Index < 0) return false;  // the slot is free
    return slot.Hash != hash || _items[static_cast<std::size_t>(slot.Index)]->Id() != id;
  };

  // The hash says where an id belongs. If another id has that slot, the next one is tried. The number of slots is a
  // power of two, so `& mask` leads from the last slot to the first.
  const std::size_t mask = _ids.size() - 1;
  std::size_t place = hash & mask;
  while (hasOtherId(_ids[place])) place = (place + 1) & mask;
  return place;
}

void EnumRegistry::Grow() {
  constexpr std::size_t minSlots = 8;
  const std::size_t slotCount = std::max(minSlots, 2 * _ids.size());
  const std::vector<Slot> old = std::exchange(_ids, std::vector<Slot>(slotCount));
  for (const Slot& slot : old) {
    if (slot.Index < 0) continue;
    const std::string& id = _items[static_cast<std::size_t>(slot.Index)]->Id();
    _ids[PlaceOf(id, slot.Hash)] = slot;
  }
}

void EnumRegistry::Add(const EnumItem& item) {
  const bool isHalfFull = 2 * _items.size() >= _ids.size();
  if (isHalfFull) Grow();

  const std::uint32_t hash = HashOf(item.Id());
  Slot& slot = _ids[PlaceOf(item.Id(), hash)];
  const bool isTaken = slot.Index >= 0;
  if (isTaken) {
    throw DuplicateKeyError(fmt::format("An item with the same key has already been added. Key: {0}", item.Id()));
  }
  slot = {.Hash = hash, .Index = Count()};
  _items.push_back(&item);
}

const EnumItem* EnumRegistry::TryFromId(std::string_view id) const {
  if (_ids.empty()) return nullptr;
  const Slot& slot = _ids[PlaceOf(id, HashOf(id))];
  return TryFromIndex(slot.Index);  // null if the slot is free, because its index is -1
}

const EnumItem& EnumRegistry::At(int index) const {
  if (const EnumItem* item = TryFromIndex(index)) return *item;
  throw IndexError();
}

const EnumItem& EnumRegistry::At(std::string_view id) const {
  if (const EnumItem* item = TryFromId(id)) return *item;
  throw KeyNotFoundError(fmt::format("The given key '{0}' was not present in the dictionary.", id));
}

}  // namespace Framework::Replication
