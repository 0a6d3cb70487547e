#pragma once

#include <string>
#include <typeinfo>

#include "Orvane.Framework/Fields/Fields.h"

// What records can do through their lists of fields. To compare them, a defaulted operator== needs no list.
namespace Framework {

// Owned records are copied, shared ones stay shared.
void CopyValue(const FieldType& type, void* to, const void* from);
std::string PrintRecord(const std::type_info& type, const FieldList& fields, const void* record);

template <class T>
void CopyFields(T& to, const T& from) {
  for (const Field& field : FieldsOf<T>()) CopyValue(*field.Type, field.In(&to), field.In(&from));
}
// "Result { Steps = 3, Weight = 0.5 }"
template <class T>
std::string Print(const T& record) {
  return PrintRecord(typeid(T), FieldsOf<T>(), &record);
}

}  // namespace Framework
