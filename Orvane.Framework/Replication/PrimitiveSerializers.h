#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Orvane.Framework/Replication/Enum.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// How a single value travels, in the bits of a stream and as a dynamic value: for leaves and for the keys of
// dictionaries. Client and server give them the same bounds, for those decide how many bits a value takes.
//
// Writing throws for a value outside the bounds. Reading returns false when the data runs out, has the wrong kind or
// names no item; it doesn't check the bounds.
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

// Whole numbers: std::uint8_t, std::int16_t, std::int32_t or std::int64_t.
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

// Texts and byte arrays are held in a Value and travel as a View, which is there until the next read.
struct StringPrimitiveSerializer {
  using Value = std::string;
  using View = std::string_view;
  std::int32_t MaxLength = MaxStringLength;  // in 16-bit units

  void WriteBinary(View value, BinaryWriteStream& stream) const { stream.WriteString(value, MaxLength); }
  bool TryReadBinary(BinaryReadStream& stream, View& value) const { return stream.TryReadString(value, MaxLength); }
  IValue WriteValue(View value) const;
  bool TryReadValue(const IValue& raw, Value& value) const;
};

struct ByteArrayPrimitiveSerializer {
  using Value = Bytes;
  using View = std::span<const std::uint8_t>;
  std::int32_t MaxLength = MaxByteArrayLength;

  void WriteBinary(View value, BinaryWriteStream& stream) const { stream.WriteByteArray(value, MaxLength); }
  bool TryReadBinary(BinaryReadStream& stream, View& value) const { return stream.TryReadByteArray(value, MaxLength); }
  IValue WriteValue(View value) const;
  bool TryReadValue(const IValue& raw, Value& value) const;
};

// Items of a registry: the index in the binary form, which takes no bits when there is only one, and the id in the
// other. The item read is never null.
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
