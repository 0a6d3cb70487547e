/*
 * Links the records of heists to the descriptions in the metadata, and clears or copies them field
 * by field.
 */
#include "Orvane.Local.Shared/Heists/HeistData.h"

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"

namespace Zendrik::Shared {

HeistData::HeistData(const Metadata& metadata) : Description(*this, "description", metadata.Heists.Enum()) {}

// Resets the same three fields that HeistReward::Award fills in.
void HeistData::Clear() {
  Description.SetValue(nullptr);
  Clicks.SetValue(0);
  Devastated.SetValue(false);
}

HeistBuildingData::HeistBuildingData(const Metadata& metadata)
    : Description(*this, "description", metadata.Buildings.Enum()) {}

void HeistedEventData::Set(const HeistedEventData& report) {
  Heist.SetValue(report.Heist.Value());
  Time.SetValue(report.Time.Value());
  Attacker.Set(report.Attacker);
  // The old losses must go first, because Add would put the new ones beside them. The report must
  // be another object, or its own losses would be gone before the loop.
  HeistedCounters.Clear();
  for (const HeistedCounterData& loss : report.HeistedCounters) {
    HeistedCounterData& copy = HeistedCounters.Add();
    copy.CounterId.SetValue(loss.CounterId.Value());
    copy.Amount.SetValue(loss.Amount.Value());
  }
}

}  // namespace Zendrik::Shared
