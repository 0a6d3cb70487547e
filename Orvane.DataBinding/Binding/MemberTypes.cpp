#include "Orvane.DataBinding/Binding/MemberTypes.h"

namespace DataBinding {

// All members of models, and only they, have CopyNothing as their function for copying. So it tells them from other
// types.
const MemberType* MemberType::From(const Framework::FieldType& type) {
  return type.Assign == &CopyNothing ? static_cast<const MemberType*>(&type) : nullptr;
}

void MemberType::CopyNothing(void*, const void*) {}

bool MemberType::ReadNothing(const nlohmann::ordered_json&, void*) {
  return false;
}

}  // namespace DataBinding
