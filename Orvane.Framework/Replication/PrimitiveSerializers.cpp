#include "Orvane.Framework/Replication/PrimitiveSerializers.h"

#include "Orvane.Framework/Values/Value.h"

namespace Framework::Replication {
namespace {

IValue ToValue(std::uint8_t value) {
  return ByteValue(value);
}
IValue ToValue(std::int16_t value) {
  return ShortValue(value);
}
IValue ToValue(std::int32_t value) {
  return IntValue(value);
}
IValue ToValue(std::int64_t value) {
  return LongValue(value);
}

bool TryAs(const IValue& raw, std::uint8_t& value) {
  return raw.TryAsByte(value);
}
bool TryAs(const IValue& raw, std::int16_t& value) {
  return raw.TryAsShort(value);
}
bool TryAs(const IValue& raw, std::int32_t& value) {
  return raw.TryAsInt(value);
}
bool TryAs(const IValue& raw, std::int64_t& value) {
  return raw.TryAsLong(value);
}

}  // namespace

IValue BoolPrimitiveSerializer::WriteValue(bool value) const {
  return BoolValue(value);
}
bool BoolPrimitiveSerializer::TryReadValue(const IValue& raw, bool& value) const {
  return raw.TryAsBool(value);
}

template <class T>
IValue NumberPrimitiveSerializer<T>::WriteValue(T value) const {
  return ToValue(value);
}
template <class T>
bool NumberPrimitiveSerializer<T>::TryReadValue(const IValue& raw, T& value) const {
  return TryAs(raw, value);
}
template struct NumberPrimitiveSerializer<std::uint8_t>;
template struct NumberPrimitiveSerializer<std::int16_t>;
template struct NumberPrimitiveSerializer<std::int32_t>;
template struct NumberPrimitiveSerializer<std::int64_t>;

IValue DoublePrimitiveSerializer::WriteValue(double value) const {
  return DoubleValue(value);
}
bool DoublePrimitiveSerializer::TryReadValue(const IValue& raw, double& value) const {
  return raw.TryAsDouble(value);
}

IValue StringPrimitiveSerializer::WriteValue(View value) const {
  return StringValue(value);
}
bool StringPrimitiveSerializer::TryReadValue(const IValue& raw, Value& value) const {
  return raw.TryAsString(value);
}

IValue ByteArrayPrimitiveSerializer::WriteValue(View value) const {
  return ByteArrayValue(value);
}
bool ByteArrayPrimitiveSerializer::TryReadValue(const IValue& raw, Value& value) const {
  return raw.TryAsByteArray(value);
}

void ReferencePrimitiveSerializer::WriteBinary(Value value, BinaryWriteStream& stream) const {
  const bool hasChoice = Enum->Count() > 1;  // otherwise, the reader knows the item without any data
  if (hasChoice) stream.WriteInt(value->Index(), 0, Enum->Count() - 1);
}

bool ReferencePrimitiveSerializer::TryReadBinary(BinaryReadStream& stream, Value& value) const {
  value = nullptr;
  std::int32_t index = 0;
  const bool hasChoice = Enum->Count() > 1;  // otherwise, the data has no index, and it is the item 0
  if (hasChoice && !stream.TryReadInt(index, 0, Enum->Count() - 1)) return false;
  value = Enum->TryFromIndex(index);
  return value != nullptr;
}

IValue ReferencePrimitiveSerializer::WriteValue(Value value) const {
  return StringValue(value->Id());
}

bool ReferencePrimitiveSerializer::TryReadValue(const IValue& raw, Value& value) const {
  value = nullptr;
  std::string id;
  if (!raw.TryAsString(id)) return false;
  value = Enum->TryFromId(id);
  return value != nullptr;
}

}  // namespace Framework::Replication
