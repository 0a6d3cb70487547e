#pragma once

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace Zendrik::Shared::Serialization {

// Reads a record, such as the whole configuration, from the binary form that BinarySerializer writes. This form
// contains only the values of the fields, one after another. Names and lengths are missing, so both sides must know the
// same fields in the same order.
//
// Returns false if the data is damaged: if it ends too early, or refers to an item that doesn't exist. `element` then
// contains what was read before. Throws an ArgumentError for an unknown kind of object, a map entry without a key, and
// a date outside the years 1 to 9999.
//
// The data may come from an attacker. Reading it takes about 256 MB of memory at most, and short data can't take much.
bool TryDeserialize(Framework::BinaryReadStream& stream, const Framework::FieldType& type, void* element);

template <class T>
bool TryDeserialize(Framework::BinaryReadStream& stream, T& element) {
  return TryDeserialize(stream, Framework::FieldTypeOf<T>::Type, &element);
}

}  // namespace Zendrik::Shared::Serialization
