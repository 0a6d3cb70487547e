#include "Orvane.DataBinding/Binding/MemberTypes.h"

#include <nlohmann/json.hpp>

namespace DataBinding {

const MemberType* MemberType::From(const Framework::FieldType& type) {
  return type.Assign == &CopyNothing ? static_cast<const MemberType*>(&type) : nullptr;
}

void MemberType::CopyNothing(void*, const void*) {}

nlohmann::ordered_json MemberType::WriteNothing(const void*) {
  return {};
}

bool MemberType::ReadNothing(const nlohmann::ordered_json&, void*) {
  return false;
}

}  // namespace DataBinding
