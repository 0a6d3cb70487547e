#include "Orvane.DataBinding/Binding/MemberTypes.h"

namespace DataBinding {

// All properties and commands have CopyNothing as their function for copying, and other types don't. So this function
// shows whether the type is a MemberType.
const MemberType* MemberType::From(const Framework::FieldType& type) {
  return type.Assign == &CopyNothing ? static_cast<const MemberType*>(&type) : nullptr;
}

void MemberType::CopyNothing(void*, const void*) {}

bool MemberType::ReadNothing(const nlohmann::ordered_json&, void*) {
  return false;
}

}  // namespace DataBinding
