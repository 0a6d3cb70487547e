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

// The id's place in the table, or the free one where it belongs.
std::size_t EnumRegistry::PlaceOf(std::string_view id, std::uint32_t hash) const {
  const std::size_t mask = _ids.size() - 1;
  std::size_t place = hash & mask;
  const auto differs = [&](const Slot& slot) {
    return slot.Index >= 0 && (slot.Hash != hash || _items[static_cast<std::size_t>(slot.Index)]->Id() != id);
  };
  while (differs(_ids[place])) place = (place + 1) & mask;
  return place;
}

void EnumRegistry::Add(const EnumItem& item) {
  if (2 * _items.size() >= _ids.size()) {
    const auto old = std::exchange(_ids, std::vector<Slot>(std::max<std::size_t>(8, 2 * _ids.size())));
    for (const Slot& slot : old) {
      if (slot.Index >= 0) _ids[PlaceOf(_items[static_cast<std::size_t>(slot.Index)]->Id(), slot.Hash)] = slot;
    }
  }
  const std::uint32_t hash = HashOf(item.Id());
  Slot& slot = _ids[PlaceOf(item.Id(), hash)];
  if (slot.Index >= 0) {
    throw DuplicateKeyError(fmt::format("An item with the same key has already been added. Key: {0}", item.Id()));
  }
  slot = {hash, Count()};
  _items.push_back(&item);
}

const EnumItem* EnumRegistry::TryFromId(std::string_view id) const {
  return _ids.empty() ? nullptr : TryFromIndex(_ids[PlaceOf(id, HashOf(id))].Index);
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
