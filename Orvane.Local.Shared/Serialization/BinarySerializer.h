#pragma once

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

namespace Zendrik::Shared::Serialization {

// Writes a record in the binary form that BinaryDeserializer reads. Throws an ArgumentError if a pointer in it is null,
// because this form can't express that an object is missing.
void Serialize(Framework::BinaryWriteStream& stream, const Framework::FieldType& type, const void* element);

template <class T>
void Serialize(Framework::BinaryWriteStream& stream, const T& element) {
  Serialize(stream, Framework::FieldTypeOf<T>::Type, &element);
}

}  // namespace Zendrik::Shared::Serialization
