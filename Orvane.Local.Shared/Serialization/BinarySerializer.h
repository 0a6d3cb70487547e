#pragma once

#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

namespace Zendrik::Shared::Serialization {

// Writes what BinaryDeserializer reads. The form cannot say that an owned record is missing: that throws ArgumentError.
void Serialize(Framework::BinaryWriteStream& stream, const Framework::FieldType& type, const void* element);

template <class T>
void Serialize(Framework::BinaryWriteStream& stream, const T& element) {
  Serialize(stream, Framework::FieldTypeOf<T>::Type, &element);
}

}  // namespace Zendrik::Shared::Serialization
