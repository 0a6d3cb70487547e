#pragma once

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace Zendrik::Shared::Serialization {

// Reads the form in which the game's configuration, and records that travel on their own, are stored: the values of a
// record's fields one after another, in the order of their list, with no names and no lengths. BinarySerializer writes
// it.
//
// False when the data ends early, or holds a count that it cannot fill, an item that its registry does not know or more
// than any configuration does; the element then holds what was read so far. An unknown variant, a missing key and a
// time outside the years 1 to 9999 throw ArgumentError. Hostile data costs no more memory than it has bytes to show for
// it, up to a fixed factor, and 256 MB at most.
bool TryDeserialize(Framework::BinaryReadStream& stream, const Framework::FieldType& type, void* element);

template <class T>
bool TryDeserialize(Framework::BinaryReadStream& stream, T& element) {
  return TryDeserialize(stream, Framework::FieldTypeOf<T>::Type, &element);
}

}  // namespace Zendrik::Shared::Serialization
