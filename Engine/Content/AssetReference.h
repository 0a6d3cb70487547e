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

}  // namespace Engine

namespace Framework {

// Stored like its only member.
template <class T>
struct FieldTypeOf<Engine::AssetReference<T>> : PlainFieldTypeOf<FieldKind::Text, Engine::AssetReference<T>> {};

}  // namespace Framework
