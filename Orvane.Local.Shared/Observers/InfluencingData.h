#pragma once

#include "Orvane.Local.Shared/Descriptions/Influences.h"

namespace Zendrik::Shared {

// Nodes from anywhere in a player's state as one record, with the keys "0", "1", ...: everything that an action, a
// price or a requirement depends on, to be observed or printed in one piece. Nothing can be read into it.
class InfluencingData final : public Framework::Replication::IData {
 public:
  InfluencingData() = default;
  // Collects once: what the expression would read only in another state is not added later.
  InfluencingData(const IDependentData& dependentData, IUser& user) { dependentData.CollectInfluences(user, Items); }

  Influences Items;

  void WriteBinary(Framework::BinaryWriteStream& stream) const override;
  Framework::IValue WriteValue() const override;
  bool TryReadBinary(Framework::BinaryReadStream&, Framework::Replication::BinaryForm) override { return false; }
  bool TryReadValue(const Framework::IValue&) override { return false; }
  void Observe(Framework::Replication::DataObserver& observer) override;
};

}  // namespace Zendrik::Shared
