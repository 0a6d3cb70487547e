#pragma once

#include "Orvane.Local.Shared/Descriptions/Influences.h"

namespace Zendrik::Shared {

// All parts of the player's state on which an action, a price or a requirement depends. Observers can watch them
// together. They can also be written like a record, with the keys "0", "1" and so on, but not read.
class InfluencingData final : public Framework::Replication::IData {
 public:
  InfluencingData() = default;
  InfluencingData(const IDependentData& dependentData, IUser& user) { dependentData.CollectInfluences(user, Items); }

  Influences Items;

  void WriteBinary(Framework::BinaryWriteStream& stream) const override;
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream&, Framework::Replication::BinaryForm) override { return false; }
  bool TryReadValue(const Framework::IValue&) override { return false; }
  void Observe(Framework::Replication::DataObserver& observer) override;
};

}  // namespace Zendrik::Shared
