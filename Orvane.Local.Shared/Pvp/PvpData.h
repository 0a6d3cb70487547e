#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct AirdropRewardVariant;
struct IAwardResult;

// A bag of PvP prizes: each variant comes out as often as its count says, and then the bag is refilled.
struct AirdropData : CompositeData {
  explicit AirdropData(const AirdropRewardsDescription& description);

  const AirdropRewardsDescription& Description;
  DictionaryData<std::string, LongData> RewardsReceived;  // by the variant's id

  // What the next win or split will give. Looking changes nothing.
  const AirdropRewardVariant& GetNextRewardVariant(IUser& user) const;

  // Each awards the description's end reward last, whose result is dropped.
  std::unique_ptr<const IAwardResult> AwardWin(IUser& user);
  std::unique_ptr<const IAwardResult> AwardSplit(IUser& user);
  std::unique_ptr<const IAwardResult> AwardLose(IUser& user);

 private:
  std::int64_t Received(const AirdropRewardVariant& variant) const;
  bool IsUsedUp() const;
  const AirdropRewardVariant& TakeNextVariant(IUser& user);
  std::unique_ptr<const IAwardResult> AwardVariant(IUser& user, double coefficient);
};

// The player's own side of PvP.
struct PvpData : CompositeData {
  explicit PvpData(const Metadata& metadata);

  BoolData IsPvpScheduled{*this, "is_pvp_scheduled"};
  LongData PvpAwaiting{*this, "pvp_awaiting", -1, MaxLong, -1};  // -1 while none is awaited
  BoolData ReplaceTileToPvp{*this, "replace_tile_to_pvp"};
  BoolData IsPvpCycleClosed{*this, "is_pvp_cycle_closed", true};  // this cycle has had its encounter
  ReferenceData<PvpCombatDescription> BotCombatId;
  ListData<BoolData> PvpResults{*this, "pvp_results", 10};
  ReferenceMapData<AirdropRewardsDescription, AirdropData> AirdropRewards;
};

}  // namespace Zendrik::Shared
