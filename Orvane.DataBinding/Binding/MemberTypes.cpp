#include "Orvane.DataBinding/Binding/MemberTypes.h"

namespace DataBinding {

// Returns null if this is the type of a constant. A constant is copied together with its model, but a property or
// command has CopyNothing as its function Assign.
const MemberType* MemberType::From(const Framework::FieldType& type) {
  return type.Assign == &CopyNothing ? static_cast<const MemberType*>(&type) : nullptr;
}

void MemberType::CopyNothing(void*, const void*) {}

bool MemberType::ReadNothing(const nlohmann::ordered_json&, void*) {
  return false;
}

}  // namespace DataBinding
