/*
 * Holds a flag that is missing, false or true as a field of a replicated record, and tells its
 * observers about each SetValue.
 */
#pragma once

#include <optional>

#include "Orvane.Framework/Replication/PrimitiveData.h"

namespace Zendrik::Shared {

// At first, the value is missing.
class NullableBoolData : public Framework::Replication::BasePrimitiveData {
 public:
  NullableBoolData() = default;
  NullableBoolData(Framework::Replication::CompositeData& record, const char* key) { Enter(record, key); }

  std::optional<bool> Value() const { return _value; }
  // Stores first, so that handlers of Changed already see the new value. Raises the event even if
  // the value stays the same.
  void SetValue(std::optional<bool> value) {
    _value = value;
    Changed.Raise();
  }

  void WriteBinary(Framework::BinaryWriteStream& stream) const override;
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream& stream, Framework::Replication::BinaryForm form) override;
  bool TryReadValue(const Framework::IValue& raw) override;

 private:
  std::optional<bool> _value;
};

}  // namespace Zendrik::Shared
