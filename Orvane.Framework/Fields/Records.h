#pragma once

#include <string>
#include <typeinfo>

#include "Orvane.Framework/Fields/Fields.h"

// Copies and prints records (Fields.h), field by field.
namespace Framework {

// Records behind a std::unique_ptr are copied too. Records behind a std::shared_ptr are shared by both values.
void CopyValue(const FieldType& type, void* to, const void* from);
std::string PrintRecord(const std::type_info& type, const FieldList& fields, const void* record);

// Members of `to` that aren't listed as fields stay as they are.
template <class T>
void CopyFields(T& to, const T& from) {
  for (const Field& field : FieldsOf<T>()) CopyValue(*field.Type, field.In(&to), field.In(&from));
}
// Returns a text such as "Result { Steps = 3, Weight = 0.5 }".
template <class T>
std::string Print(const T& record) {
  return PrintRecord(typeid(T), FieldsOf<T>(), &record);
}

}  // namespace Framework
