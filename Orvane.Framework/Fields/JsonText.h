#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Orvane.Framework/Fields/FieldType.h"

// Turns records (Fields.h) into JSON and back, to keep them in files:
//
//   files.Write("Settings.json", ToJson(settings));
//   std::optional<Settings> settings = FromJson<Settings>(text);
//
// The file may have been written by another version of the program. A field that it lacks gets the value that it has in
// a new Settings, and a field that doesn't exist any more is ignored.
namespace Framework {

std::string WriteJson(const FieldType& type, const void* value);
// Returns false if the text is "null", and then doesn't change the value. Throws a FormatError that says what is wrong
// if the text doesn't fit the type.
bool ReadJson(std::string_view text, const FieldType& type, void* value);

template <class T>
std::string ToJson(const T& value) {
  return WriteJson(FieldTypeOf<T>::Type, &value);
}
// Returns nothing if the text is "null". Throws a FormatError if the text doesn't fit the type.
template <class T>
std::optional<T> FromJson(std::string_view text) {
  std::optional<T> value(std::in_place);
  if (!ReadJson(text, FieldTypeOf<T>::Type, &*value)) value.reset();
  return value;
}

}  // namespace Framework
