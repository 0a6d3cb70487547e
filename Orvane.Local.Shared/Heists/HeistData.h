#pragma once

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// The heist that the player is doing now, at somebody else's base.
struct HeistData : CompositeData {
  explicit HeistData(const Metadata& metadata);

  ReferenceData<HeistDescription> Description;
  LongData Clicks{*this, "clicks", 0, MaxLong};  // how many lockers the player opens until three match
  BoolData Devastated{*this, "devastated"};      // the victim loses twice as much

  void Clear();
};

// A building of the base where the heist takes place, so that the client can show it.
struct HeistBuildingData : CompositeData {
  explicit HeistBuildingData(const Metadata& metadata);

  ReferenceData<BuildingDescription> Description;
  IntData GradeIndex{*this, "grade", 0, MaxInt};
};

struct HeistedCounterData : CompositeData {
  StringData CounterId{*this, "counter_id"};
  LongData Amount{*this, "amount", MinLong, MaxLong};
};

// The server's report of a heist in which somebody else has robbed the player.
struct HeistedEventData : CompositeData {
  explicit HeistedEventData(const Enum<HeistDescription>& heists) : Heist(*this, "description", heists) {}

  ReferenceData<HeistDescription> Heist;
  LongData Time{*this, "time", 0, MaxLong};
  Child<UserInfoData> Attacker{*this, "attacker"};
  ListData<HeistedCounterData> HeistedCounters{*this, "heisted_counters", MaxInt};

  void Set(const HeistedEventData& report);
};

}  // namespace Zendrik::Shared
