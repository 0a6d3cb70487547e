#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Orvane.Framework/Fields/FieldType.h"

// Records that a program keeps as text for its own later runs, by their lists of fields:
//
//   files.Write("Settings.json", ToJson(settings));
//   std::optional<Settings> settings = FromJson<Settings>(text);
//
// The version that reads may be another than the one that wrote: a field that is missing keeps the value of a new
// record, and one that is unknown is passed over.
namespace Framework {

std::string WriteJson(const FieldType& type, const void* value);
// False for the JSON null, which leaves the value alone. Throws a FormatError that tells what doesn't fit.
bool ReadJson(std::string_view text, const FieldType& type, void* value);

template <class T>
std::string ToJson(const T& value) {
  return WriteJson(FieldTypeOf<T>::Type, &value);
}
template <class T>
std::optional<T> FromJson(std::string_view text) {
  std::optional<T> value(std::in_place);
  if (!ReadJson(text, FieldTypeOf<T>::Type, &*value)) value.reset();
  return value;
}

}  // namespace Framework
