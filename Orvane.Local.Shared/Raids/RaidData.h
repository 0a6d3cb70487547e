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

// The target that the server has prepared for the player's raid.
struct RaidData : CompositeData {
  explicit RaidData(const Metadata& metadata);

  ReferenceData<RaidDescription> Description;
  Child<UserInfoData> UserInfo{*this, "user_info"};
  ReferenceData<BuilderDescription> Builder;
  IntData BuildingGroup{*this, "building_group", MinInt, MaxInt};
  DictionaryData<BuildingDescription, IntData> Buildings;  // their grade indexes
  DictionaryData<CounterDescription, LongData> Counters;
  Child<BuildingDamageData> ChestsRaided;
  NullableBoolData Result{*this, "result"};  // the server's verdict, once there is one

  bool IsAvailable() const { return Description.Value() != nullptr; }

  // For those who keep what they observe: it stands for the counter's entry, and stays when a push removes that.
  IData& CounterPlace(const CounterDescription& counter);

 private:
  std::map<const CounterDescription*, std::unique_ptr<IData>> _counterPlaces;
};

// The server's report of a raid on the player.
struct RaidedEventData : CompositeData {
  Child<UserInfoData> Attacker{*this, "attacker"};
  LongData Time{*this, "time", 0, MaxLong};
  BoolData HasBuilderDamage{*this, "has_builder_damage"};
  ReferenceData<RaidChestDescription> Chest{*this, "chest", RaidChestDescription::Enum()};
};

}  // namespace Zendrik::Shared
