#include "Engine/Content/AssetReference.h"

#include "Orvane.Framework/Text/TypeName.h"

namespace Engine {

void AddressType::AssignAddress(void* to, const void* from) {
  *static_cast<std::string*>(to) = *static_cast<const std::string*>(from);
}

// Only an AddressType has the function AssignAddress.
const AddressType* AddressType::From(const Framework::FieldType& type) {
  const bool isAddress = type.Assign == &AssignAddress;
  return isAddress ? static_cast<const AddressType*>(&type) : nullptr;
}

std::string AddressType::TargetName() const {
  std::string name = Framework::FullTypeName(*TargetPointer);
  name.pop_back();  // the "*" of the pointer
  return name;
}

}  // namespace Engine
