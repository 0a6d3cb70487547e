#include "Orvane.Local.Shared/Replication/NullableBoolData.h"

#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

void NullableBoolData::WriteBinary(Framework::BinaryWriteStream& stream) const {
  stream.WriteBool(_value.has_value());
  if (_value) stream.WriteBool(*_value);
}

Framework::IValue NullableBoolData::WriteValue() const {
  return _value ? Framework::BoolValue(*_value) : Framework::NullValue();
}

bool NullableBoolData::TryReadBinary(Framework::BinaryReadStream& stream, Framework::Replication::BinaryForm) {
  bool isPresent, value = false;
  if (!stream.TryReadBool(isPresent) || (isPresent && !stream.TryReadBool(value))) return false;
  SetValue(isPresent ? std::optional(value) : std::nullopt);
  return true;
}

bool NullableBoolData::TryReadValue(const Framework::IValue& raw) {
  bool value;
  if (!raw.TryAsBool(value) && !raw.IsNull()) return false;
  SetValue(raw.IsNull() ? std::nullopt : std::optional(value));
  return true;
}

}  // namespace Zendrik::Shared
