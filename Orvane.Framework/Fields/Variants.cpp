#include "Orvane.Framework/Fields/Variants.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Framework {

void VariantList::Add(const Variant& variant) {
  if (Find(variant.Tag))
    throw ArgumentError(fmt::format("Two kinds of {} are called \"{}\"", TypeName(*Base), variant.Tag));
  Items.push_back(variant);
}

const Variant* VariantList::Find(const std::type_info& type) const {
  const auto found = std::ranges::find_if(Items, [&](const Variant& item) { return *item.Type == type; });
  return found == Items.end() ? nullptr : &*found;
}

const Variant* VariantList::Find(std::string_view tag) const {
  const auto found = std::ranges::find(Items, tag, &Variant::Tag);
  return found == Items.end() ? nullptr : &*found;
}

}  // namespace Framework
