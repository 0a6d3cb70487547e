#include "Orvane.DataBinding/Binding/MemberTypes.h"

namespace DataBinding {

// Returns the type as a MemberType, or null if it is the type of a constant. Only a MemberType has CopyNothing as its
// function Assign.
const MemberType* MemberType::From(const Framework::FieldType& type) {
  return type.Assign == &CopyNothing ? static_cast<const MemberType*>(&type) : nullptr;
}

void MemberType::CopyNothing(void*, const void*) {}

bool MemberType::ReadNothing(const nlohmann::ordered_json&, void*) {
  return false;
}

}  // namespace DataBinding
