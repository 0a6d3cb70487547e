#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct AirdropRewardVariant;
struct IAwardResult;

// Decides which prize the player gets from an airdrop. This works like a bag: each prize is in it as often as its Count
// says, and each draw takes one out. When the bag is empty, it is filled again.
struct AirdropData : CompositeData {
  explicit AirdropData(const AirdropRewardsDescription& description);

  const AirdropRewardsDescription& Description;
  DictionaryData<std::string, LongData> RewardsReceived;  // how often each prize was taken out, by its id

  // Returns the prize of the next encounter in which the player wins or shares. It stays the same until then.
  const AirdropRewardVariant& GetNextRewardVariant(IUser& user) const;

  // These also award the EndReward, which isn't a part of the result. AwardSplit is for two who share the prize.
  std::unique_ptr<const IAwardResult> AwardWin(IUser& user);
  std::unique_ptr<const IAwardResult> AwardSplit(IUser& user);
  std::unique_ptr<const IAwardResult> AwardLose(IUser& user);

 private:
  std::int64_t Received(const AirdropRewardVariant& variant) const;
  bool IsUsedUp() const;
  const AirdropRewardVariant& TakeNextVariant(IUser& user);
  std::unique_ptr<const IAwardResult> AwardVariant(IUser& user, double coefficient);
};

struct PvpData : CompositeData {
  explicit PvpData(const Metadata& metadata);

  BoolData IsPvpScheduled{*this, "is_pvp_scheduled"};  // an encounter is due: the next roll that can leads to it
  // The number of the server's report on an encounter for which the player waits, or -1.
  LongData PvpAwaiting{*this, "pvp_awaiting", -1, MaxLong, -1};
  BoolData ReplaceTileToPvp{*this, "replace_tile_to_pvp"};        // the player meets somebody where they stop next
  BoolData IsPvpCycleClosed{*this, "is_pvp_cycle_closed", true};  // there is no further encounter in this cycle
  ReferenceData<PvpCombatDescription> BotCombatId;                // null for an encounter of the usual kind
  ListData<BoolData> PvpResults{*this, "pvp_results", 10};  // whether the player won a prize in the last encounters
  ReferenceMapData<AirdropRewardsDescription, AirdropData> AirdropRewards;
};

}  // namespace Zendrik::Shared
