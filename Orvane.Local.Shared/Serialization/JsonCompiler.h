#pragma once

#include <string_view>

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// Makes the configuration's binary form from authored JSON:
//
//   {"counters": {"energy": {"recovery": {"limit": 5, "recovery_ms": 60000}}}}
//
// The keys are the fields' names; one that has a default may be left out. There are short forms for what is written
// most: where an amount stands, a number is that constant and a text that is no kind's tag is the counter of that id;
// a list is a "composite" of rewards or prices, and an "and" of requirements.
//
// Throws a FormatError with a line for each mistake, which starts with its place.
namespace Zendrik::Shared::Serialization {

Framework::Bytes CompileJson(std::string_view json, const Framework::FieldType& type, void* empty);

template <class T>
Framework::Bytes CompileJson(std::string_view json) {
  T empty;
  return CompileJson(json, Framework::FieldTypeOf<T>::Type, &empty);
}

}  // namespace Zendrik::Shared::Serialization
