/*
 * Turns an optional flag into bytes or a value and back, and each successful read stores its
 * result through SetValue, which raises Changed.
 */
#include "Orvane.Local.Shared/Replication/NullableBoolData.h"

#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

void NullableBoolData::WriteBinary(Framework::BinaryWriteStream& stream) const {
  stream.WriteBool(_value.has_value());
  // A missing value takes one bool in the stream, and true or false takes two.
  if (_value) stream.WriteBool(*_value);
}

Framework::IValue NullableBoolData::WriteValue() const {
  return _value ? Framework::BoolValue(*_value) : Framework::NullValue();
}

// Returns false if the data ends too early.
bool NullableBoolData::TryReadBinary(Framework::BinaryReadStream& stream, Framework::Replication::BinaryForm) {
  bool isPresent;
  if (!stream.TryReadBool(isPresent)) return false;
  if (!isPresent) {
    SetValue(std::nullopt);
    return true;
  }

  bool value;
  // Nothing is stored before this point, so data that ends here leaves the old value and raises no
  // event.
  if (!stream.TryReadBool(value)) return false;
  SetValue(value);
  return true;
}

bool NullableBoolData::TryReadValue(const Framework::IValue& raw) {
  if (raw.IsNull()) {
    SetValue(std::nullopt);
    return true;
  }

  bool value;
  if (!raw.TryAsBool(value)) return false;
  SetValue(value);
  return true;
}

}  // namespace Zendrik::Shared
