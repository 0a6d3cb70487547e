#include "Orvane.Framework/Replication/Enum.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

namespace Framework::Replication {
namespace {

std::uint32_t HashOf(std::string_view id) {
  return static_cast<std::uint32_t>(std::hash<std::string_view>()(id));
}

}  // namespace

EnumItem::EnumItem(std::string id, EnumRegistry& registry) : _id(std::move(id)), _index(registry.Count()) {
  registry.Add(*this);
}

// The id's slot, or the free one where it belongs.
const EnumRegistry::Slot& EnumRegistry::SlotOf(std::string_view id, std::uint32_t hash) const {
  std::size_t place = hash;
  while (true) {
    const Slot& slot = _ids[place++ & (_ids.size() - 1)];
    if (slot.Index < 0 || (slot.Hash == hash && _items[static_cast<std::size_t>(slot.Index)]->Id() == id)) return slot;
  }
}

void EnumRegistry::Add(const EnumItem& item) {
  if (2 * _items.size() >= _ids.size()) {
    const std::vector<Slot> old = std::exchange(_ids, std::vector<Slot>(std::max<std::size_t>(8, 2 * _ids.size())));
    for (const Slot& slot : old) {
      if (slot.Index >= 0)
        const_cast<Slot&>(SlotOf(_items[static_cast<std::size_t>(slot.Index)]->Id(), slot.Hash)) = slot;
    }
  }
  const std::uint32_t hash = HashOf(item.Id());
  auto& slot = const_cast<Slot&>(SlotOf(item.Id(), hash));
  if (slot.Index >= 0) {
    throw DuplicateKeyError(fmt::format("An item with the same key has already been added. Key: {0}", item.Id()));
  }
  slot = {hash, Count()};
  _items.push_back(&item);
}

const EnumItem* EnumRegistry::TryFromId(std::string_view id) const {
  return _ids.empty() ? nullptr : TryFromIndex(SlotOf(id, HashOf(id)).Index);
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
