#include "Orvane.DataBinding/Binding/MemberTypes.h"

namespace DataBinding {

// Only properties and commands have CopyNothing as their function Assign: constants are copied with the model.
const MemberType* MemberType::From(const Framework::FieldType& type) {
  return type.Assign == &CopyNothing ? static_cast<const MemberType*>(&type) : nullptr;
}

void MemberType::CopyNothing(void*, const void*) {}

bool MemberType::ReadNothing(const nlohmann::ordered_json&, void*) {
  return false;
}

}  // namespace DataBinding
