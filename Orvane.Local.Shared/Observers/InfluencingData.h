#pragma once

#include "Orvane.Local.Shared/Descriptions/Influences.h"

namespace Zendrik::Shared {

// Refers to all parts of the player's state on which an action, a price or a requirement depends, such as a few
// counters. These parts can be observed or written together as one record, in which their keys are "0", "1" and so on.
// Nothing can be read into this record.
class InfluencingData final : public Framework::Replication::IData {
 public:
  InfluencingData() = default;
  // Collects what an action, a price or a requirement depends on now. If it depends on something else later, the list
  // stays as it is.
  InfluencingData(const IDependentData& dependentData, IUser& user) { dependentData.CollectInfluences(user, Items); }

  Influences Items;

  void WriteBinary(Framework::BinaryWriteStream& stream) const override;
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream&, Framework::Replication::BinaryForm) override { return false; }
  bool TryReadValue(const Framework::IValue&) override { return false; }
  void Observe(Framework::Replication::DataObserver& observer) override;
};

}  // namespace Zendrik::Shared
