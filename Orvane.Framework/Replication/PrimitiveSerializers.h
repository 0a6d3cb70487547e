#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Orvane.Framework/Replication/Enum.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// A serializer writes and reads a single value of the data tree, or a key of a dictionary. There is one for each type
// of value. Each knows two forms: binary data (WriteBinary, TryReadBinary), and an IValue (WriteValue, TryReadValue).
//
// Client and server must use the same bounds, because these decide how many bits a value takes. WriteBinary throws an
// error if the value is out of its bounds. The functions that read don't check this. They return false if the data ends
// too early, has the wrong type, or names an item that doesn't exist.
namespace Framework {

class IValue;

}  // namespace Framework

namespace Framework::Replication {

struct BoolPrimitiveSerializer {
  using Value = bool;

  void WriteBinary(bool value, BinaryWriteStream& stream) const { stream.WriteBool(value); }
  bool TryReadBinary(BinaryReadStream& stream, bool& value) const { return stream.TryReadBool(value); }
  IValue WriteValue(bool value) const;
  bool TryReadValue(const IValue& raw, bool& value) const;
};

// T is std::uint8_t, std::int16_t, std::int32_t or std::int64_t.
template <class T>
struct NumberPrimitiveSerializer {
  using Value = T;
  using View = T;
  T MinValue;
  T MaxValue;

  void WriteBinary(T value, BinaryWriteStream& stream) const { stream.WriteNumber(value, MinValue, MaxValue); }
  bool TryReadBinary(BinaryReadStream& stream, T& value) const {
    return stream.TryReadNumber(value, MinValue, MaxValue);
  }
  IValue WriteValue(T value) const;
  bool TryReadValue(const IValue& raw, T& value) const;
};

struct DoublePrimitiveSerializer {
  using Value = double;

  void WriteBinary(double value, BinaryWriteStream& stream) const { stream.WriteDouble(value); }
  bool TryReadBinary(BinaryReadStream& stream, double& value) const { return stream.TryReadDouble(value); }
  IValue WriteValue(double value) const;
  bool TryReadValue(const IValue& raw, double& value) const;
};

// TryReadBinary doesn't copy the text, which must not be used after the stream's next read.
struct StringPrimitiveSerializer {
  using Value = std::string;
  using View = std::string_view;
  std::int32_t MaxLength = MaxStringLength;  // in 16-bit units

  void WriteBinary(View value, BinaryWriteStream& stream) const { stream.WriteString(value, MaxLength); }
  bool TryReadBinary(BinaryReadStream& stream, View& value) const { return stream.TryReadString(value, MaxLength); }
  IValue WriteValue(View value) const;
  bool TryReadValue(const IValue& raw, Value& value) const;
};

// TryReadBinary doesn't copy the bytes, which must not be used after the stream's next read.
struct ByteArrayPrimitiveSerializer {
  using Value = Bytes;
  using View = std::span<const std::uint8_t>;
  std::int32_t MaxLength = MaxByteArrayLength;

  void WriteBinary(View value, BinaryWriteStream& stream) const { stream.WriteByteArray(value, MaxLength); }
  bool TryReadBinary(BinaryReadStream& stream, View& value) const { return stream.TryReadByteArray(value, MaxLength); }
  IValue WriteValue(View value) const;
  bool TryReadValue(const IValue& raw, Value& value) const;
};

// Binary data has the index of the item in its registry (Enum.h), which takes no bits if there is only one item. An
// IValue has the item's id.
struct ReferencePrimitiveSerializer {
  using Value = const EnumItem*;
  using View = Value;
  const EnumRegistry* Enum;

  ReferencePrimitiveSerializer(const EnumRegistry& registry) : Enum(&registry) {}

  void WriteBinary(Value value, BinaryWriteStream& stream) const;
  bool TryReadBinary(BinaryReadStream& stream, Value& value) const;
  IValue WriteValue(Value value) const;
  bool TryReadValue(const IValue& raw, Value& value) const;
};

}  // namespace Framework::Replication
