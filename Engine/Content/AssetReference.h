#pragma once

#include <string>
#include <string_view>

#include "Orvane.Framework/Fields/FieldType.h"

namespace Engine {

// Names other content by its key, without loading it:
//
//   fields("Popup", &Look::Popup);   // AssetReference<Object>: {"Popup": "ChanceDialog"}
template <class T>
struct AssetReference {
  std::string Key;  // empty if it refers to nothing

  operator std::string_view() const { return Key; }
  bool operator==(const AssetReference&) const = default;
};

// An AssetReference is read and copied like a text. But its type also knows to which class of content the key should
// lead, so that Assets::CheckAll can find wrong keys.
struct AddressType : Framework::FieldType {
  const std::type_info* TargetPointer;  // the type T*, because T itself may only be declared

  static void AssignAddress(void* to, const void* from);
  // Returns null if the field isn't an AssetReference.
  static const AddressType* From(const Framework::FieldType& type);
  // Returns the full name of the class T of an AssetReference<T>.
  std::string TargetName() const;
};

}  // namespace Engine

namespace Framework {

// Lets content write an AssetReference as a text, which is the key: "ChanceDialog".
template <class T>
struct FieldTypeOf<Engine::AssetReference<T>> {
  static constexpr Engine::AddressType Type{{FieldKind::Text, sizeof(std::string), &Engine::AddressType::AssignAddress},
                                            &typeid(T*)};
};

}  // namespace Framework
