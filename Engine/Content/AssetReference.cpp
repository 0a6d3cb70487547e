#include "Engine/Content/AssetReference.h"

#include "Orvane.Framework/Text/TypeName.h"

namespace Engine {

void AddressType::AssignAddress(void* to, const void* from) {
  *static_cast<std::string*>(to) = *static_cast<const std::string*>(from);
}

const AddressType* AddressType::From(const Framework::FieldType& type) {
  return type.Assign == &AssignAddress ? static_cast<const AddressType*>(&type) : nullptr;
}

std::string AddressType::TargetName() const {
  std::string name = Framework::FullTypeName(*TargetPointer);
  name.pop_back();
  return name;
}

}  // namespace Engine
