#pragma once

#include <map>
#include <memory>

#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Replication/NullableBoolData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// The raid that the player is about to make. The server writes this.
struct RaidData : CompositeData {
  explicit RaidData(const Metadata& metadata);

  ReferenceData<RaidDescription> Description;                      // null while there is no raid
  Child<UserInfoData> UserInfo{*this, "user_info"};                // whose base it is
  ReferenceData<BuilderDescription> Builder;                       // which base it is
  IntData BuildingGroup{*this, "building_group", MinInt, MaxInt};  // up to which stage it is built
  DictionaryData<BuildingDescription, IntData> Buildings;          // the level of each building
  // Some of the other player's counters. If "mine" is above 0, the player steps into a trap, and the raid fails.
  DictionaryData<CounterDescription, LongData> Counters;
  Child<BuildingDamageData> ChestsRaided;    // what earlier raids have done to the chests
  NullableBoolData Result{*this, "result"};  // true if the raid succeeds; missing until the server has decided that

  bool IsAvailable() const { return Description.Value() != nullptr; }

  // Observers can't watch a counter in Counters, because the server may remove it with the next raid. They watch the
  // object that this returns instead, which exists as long as the RaidData.
  IData& CounterPlace(const CounterDescription& counter);

 private:
  std::map<const CounterDescription*, std::unique_ptr<IData>> _counterPlaces;
};

// The server's report that somebody has raided the player.
struct RaidedEventData : CompositeData {
  Child<UserInfoData> Attacker{*this, "attacker"};
  LongData Time{*this, "time", 0, MaxLong};
  // ApplyRaidedReward sets this if the raid has damaged a chest.
  BoolData HasBuilderDamage{*this, "has_builder_damage"};
  ReferenceData<RaidChestDescription> Chest{*this, "chest", RaidChestDescription::Enum()};
};

}  // namespace Zendrik::Shared
