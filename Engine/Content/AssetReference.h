#pragma once

#include <string>
#include <string_view>

#include "Orvane.Framework/Fields/FieldType.h"

namespace Engine {

// Names some content without loading it. Whoever needs it loads it by this key:
//
//   fields("Popup", &Look::Popup);   // AssetReference<Object>: {"Popup": "ChanceDialog"}
template <class T>
struct AssetReference {
  std::string Key;  // empty if it refers to nothing

  operator std::string_view() const { return Key; }
  bool operator==(const AssetReference&) const = default;
};

// The type of a field that is an AssetReference. Such a field is read and copied like a text. But the type also knows
// which class of content the key should lead to, so that Assets::CheckAll can find wrong keys.
struct AddressType : Framework::FieldType {
  const std::type_info* TargetPointer;  // the type T*, because T itself may only be declared

  static void AssignAddress(void* to, const void* from);
  // Returns the type as an AddressType, or null if it is another one.
  static const AddressType* From(const Framework::FieldType& type);
  // Returns the full name of the class T to which an AssetReference<T> leads.
  std::string TargetName() const;
};

}  // namespace Engine

namespace Framework {

// In content, an AssetReference is written as its key alone.
template <class T>
struct FieldTypeOf<Engine::AssetReference<T>> {
  static constexpr Engine::AddressType Type{{FieldKind::Text, sizeof(std::string), &Engine::AddressType::AssignAddress},
                                            &typeid(T*)};
};

}  // namespace Framework
