#pragma once

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

namespace Zendrik::Shared::Serialization {

// Throws an ArgumentError if a pointer in the record is null, because this binary form can't express that.
void Serialize(Framework::BinaryWriteStream& stream, const Framework::FieldType& type, const void* element);

template <class T>
void Serialize(Framework::BinaryWriteStream& stream, const T& element) {
  Serialize(stream, Framework::FieldTypeOf<T>::Type, &element);
}

}  // namespace Zendrik::Shared::Serialization
