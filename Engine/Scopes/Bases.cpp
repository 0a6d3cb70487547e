#include "Engine/Scopes/Bases.h"

#include <cxxabi.h>

#include <algorithm>

namespace Engine {

std::vector<const std::type_info*> SelfAndBases(const std::type_info& type) {
  std::vector<const std::type_info*> found{&type};
  const auto add = [&](const std::type_info* base) {
    const bool isKnown = std::ranges::any_of(found, [&](const std::type_info* known) { return *known == *base; });
    if (!isKnown) found.push_back(base);
  };

  // The bases get into the same list, so the loop reaches them later, and adds their bases too. The compiler describes
  // most classes with a single base by an __si_class_type_info, and others with bases by a __vmi_class_type_info.
  for (std::size_t i = 0; i < found.size(); ++i) {
    if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(found[i])) {
      add(single->__base_type);
    } else if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(found[i])) {
      const abi::__base_class_type_info* bases = several->__base_info;
      for (unsigned j = 0; j < several->__base_count; ++j) {
        if (bases[j].__is_public_p()) add(bases[j].__base_type);
      }
    }
  }
  return found;
}

void* AsBase(void* object, const std::type_info& type, const std::type_info& base) {
  if (type == base) return object;
  const auto* wanted = dynamic_cast<const abi::__class_type_info*>(&base);
  const bool isBase = wanted && type.__do_upcast(wanted, &object);  // also changes the pointer
  return isBase ? object : nullptr;
}

}  // namespace Engine
