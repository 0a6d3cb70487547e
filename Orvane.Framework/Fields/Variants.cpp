#include "Orvane.Framework/Fields/Variants.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Framework {

void VariantList::Add(const Variant& variant) {
  const bool isNameTaken = Find(variant.Name()) != nullptr;  // then JSON could only ever name the first one
  if (isNameTaken) {
    throw ArgumentError(fmt::format("Two kinds of {} are called \"{}\"", TypeName(*Base), variant.Name()));
  }
  Items.push_back(variant);
}

const Variant* VariantList::Find(const std::type_info& type) const {
  const auto found = std::ranges::find_if(Items, [&](const Variant& item) { return *item.Type == type; });
  return found == Items.end() ? nullptr : &*found;
}

const Variant* VariantList::Find(std::string_view name) const {
  const auto found = std::ranges::find(Items, name, &Variant::Name);
  return found == Items.end() ? nullptr : &*found;
}

}  // namespace Framework
