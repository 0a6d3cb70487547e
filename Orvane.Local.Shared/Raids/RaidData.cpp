#include "Orvane.Local.Shared/Raids/RaidData.h"

#include <algorithm>

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

namespace Zendrik::Shared {

namespace {

// Observers can't watch the counter itself, because the server may not have sent it, and may remove it.
class RaidCounterPlace final : public IData {
 public:
  RaidCounterPlace(RaidData& raid, const CounterDescription& counter) : _raid(raid), _counter(counter) {}

  void WriteBinary(Framework::BinaryWriteStream& stream) const override { Entry().WriteBinary(stream); }
  Framework::IValue WriteValue() const override { return Entry().WriteValue(); }
  bool TryReadBinary(Framework::BinaryReadStream&, BinaryForm) override { return false; }
  bool TryReadValue(const Framework::IValue&) override { return false; }
  void Observe(DataObserver& observer) override { Entry().Observe(observer); }

 private:
  LongData& Entry() const {
    LongData* const entry = _raid.Counters.TryGetValue(_counter);
    return entry ? *entry : _absent;
  }

  RaidData& _raid;
  const CounterDescription& _counter;
  mutable LongData _absent{MinLong, MaxLong};
};

}  // namespace

// Each dictionary needs room for at least one entry, even if the configuration has no buildings or counters.
RaidData::RaidData(const Metadata& metadata)
    : Description(*this, "description", metadata.Raids.Enum()),
      Builder(*this, "builder", metadata.Builders.Enum()),
      Buildings(*this, "buildings", std::max(metadata.Buildings.Count(), 1), metadata.Buildings.Enum(),
                [](const BuildingDescription& building) { return IntData(0, building.MaxGradeIndex()); }),
      Counters(*this, "counters", std::max(metadata.Counters.Count(), 1), metadata.Counters.Enum(),
               [](const CounterDescription&) { return LongData(MinLong, MaxLong); }),
      ChestsRaided(*this, "chests_raided", metadata) {}

// Observers watch this object in place of the counter, which the server may remove.
IData& RaidData::CounterPlace(const CounterDescription& counter) {
  std::unique_ptr<IData>& place = _counterPlaces[&counter];
  if (!place) place = std::make_unique<RaidCounterPlace>(*this, counter);
  return *place;
}

}  // namespace Zendrik::Shared
