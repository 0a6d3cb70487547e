#pragma once

#include <string>
#include <string_view>

#include "Orvane.Framework/Fields/FieldType.h"

namespace Engine {

// Names content that is not loaded along with its holder, who loads it by this key when it is needed:
//
//   fields("Popup", &Look::Popup);   // AssetReference<Object>: {"Popup": "ChanceDialog"}
template <class T>
struct AssetReference {
  std::string Key;  // empty when it refers to nothing

  operator std::string_view() const { return Key; }
  bool operator==(const AssetReference&) const = default;
};

// A text to every walker of fields but the content's reader, which notes where it leads.
struct AddressType : Framework::FieldType {
  const std::type_info* TargetPointer;  // the target itself need not be complete

  static void AssignAddress(void* to, const void* from);
  // Null for any other type.
  static const AddressType* From(const Framework::FieldType& type);
  std::string TargetName() const;
};

}  // namespace Engine

namespace Framework {

// Stored like its only member.
template <class T>
struct FieldTypeOf<Engine::AssetReference<T>> {
  static constexpr Engine::AddressType Type{{FieldKind::Text, sizeof(std::string), &Engine::AddressType::AssignAddress},
                                            &typeid(T*)};
};

}  // namespace Framework
