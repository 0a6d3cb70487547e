#pragma once

#include <string>
#include <typeinfo>

#include "Orvane.Framework/Fields/Fields.h"

// What every record can do through its list of fields; include FieldType.h where T's fields may not be declared yet.
namespace Framework {

// Owned records are copied, shared ones stay shared.
void CopyValue(const FieldType& type, void* to, const void* from);
bool EqualValues(const FieldType& type, const void* one, const void* other);
std::string PrintRecord(const std::type_info& type, const FieldList& fields, const void* record);

template <class T>
void CopyFields(T& to, const T& from) {
  for (const Field& field : FieldsOf<T>()) CopyValue(*field.Type, field.In(&to), field.In(&from));
}
template <class T>
bool EqualFields(const T& one, const T& other) {
  return EqualValues(FieldTypeOf<T>::Type, &one, &other);
}
// "Result { Steps = 3, Weight = 0.5 }"
template <class T>
std::string Print(const T& record) {
  return PrintRecord(typeid(T), FieldsOf<T>(), &record);
}

}  // namespace Framework
