#pragma once

#include <string_view>

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// Translates the configuration from JSON to its binary form, which the game can read much faster:
//
//   {"counters": {"energy": {"recovery": {"recovery_ms": 60000, "recovery_amount": 1, "max_recovery_amount": 50}}}}
//
// The keys are the names of the fields. Fields with a default value may be left out.
//
// What is written most has a short form. As an amount, 5 is a constant, and "supply" is the player's counter with this
// id. A list of rewards awards all of them, a list of prices has to be paid in full, and a list of requirements is met
// if all of them are.
namespace Zendrik::Shared::Serialization {

// `record` points to a new object of the type, into which the JSON is read first. Throws a FormatError with one line
// for each mistake. The line begins with the place: "/counters/energy/recovery/recovery_ms: ...".
Framework::Bytes CompileJson(std::string_view json, const Framework::FieldType& type, void* record);

template <class T>
Framework::Bytes CompileJson(std::string_view json) {
  T record;
  return CompileJson(json, Framework::FieldTypeOf<T>::Type, &record);
}

}  // namespace Zendrik::Shared::Serialization
