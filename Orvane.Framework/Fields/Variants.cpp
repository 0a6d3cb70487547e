#include "Orvane.Framework/Fields/Variants.h"

#include <algorithm>

namespace Framework {

const Variant* VariantList::Find(const std::type_info& type) const {
  const auto found = std::ranges::find_if(Items, [&](const Variant& item) { return *item.Type == type; });
  return found == Items.end() ? nullptr : &*found;
}

const Variant* VariantList::Find(std::string_view tag) const {
  const auto found = std::ranges::find(Items, tag, &Variant::Tag);
  return found == Items.end() ? nullptr : &*found;
}

}  // namespace Framework
