#include "Orvane.Framework/Replication/Enum.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Framework::Replication {

EnumItem::EnumItem(std::string id, EnumRegistry& registry) : _id(std::move(id)), _index(registry.Count()) {
  registry.Add(*this);
}

void EnumRegistry::Add(const EnumItem& item) {
  if (!_ids.emplace(item.Id(), &item).second) {
    throw DuplicateKeyError(fmt::format("An item with the same key has already been added. Key: {0}", item.Id()));
  }
  _items.push_back(&item);
}

const EnumItem* EnumRegistry::TryFromId(std::string_view id) const {
  const auto found = _ids.find(id);
  return found == _ids.end() ? nullptr : found->second;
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
