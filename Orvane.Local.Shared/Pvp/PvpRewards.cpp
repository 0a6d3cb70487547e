#include "Orvane.Local.Shared/Pvp/PvpRewards.h"

#include <fmt/format.h>

#include <cstdint>
#include <memory>
#include <vector>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathGraphData.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

AwardResult BotPvpReward::Award(IUser& user) const {
  const PvpCombatDescription& combat = user.Metadata().PvpCombats.Get(CombatId);
  user.PvpData().IsPvpScheduled.SetValue(true);
  user.PvpData().BotCombatId.SetValue(&combat);
  return Result::Instance();
}

void BotPvpReward::DeclareFields(Fields<BotPvpReward> fields) {
  fields("combat_id", &BotPvpReward::CombatId);
}

// Takes the place of a roll of the dice: lets the player go to a random tile on which they can meet another player.
AwardResult RollDiceToPvpReward::Award(IUser& user) const {
  const auto maxSteps = static_cast<int>(user.GetCounter("dice_roll_max").Amount());
  std::vector<int> distances;
  for (const TileAhead& ahead : user.CurrentPath().GraphData.GetTilesForwardWithDistance(maxSteps)) {
    const bool canMeetThere = Exists<StartPvpReward>(*ahead.Tile->StandReward);
    if (canMeetThere) distances.push_back(ahead.Distance);
  }
  if (distances.empty()) throw Framework::InvalidOperationError("Not found tile with pvp at nearest 6 tiles");

  // The client now waits for the server's next report on an encounter. Reports are numbered from 0.
  user.PvpData().PvpAwaiting.SetValue(user.GetCounter("pvp_applied_count").Amount());
  // They meet on the tile where the player stops next. Without this, it would give what it usually gives.
  user.PvpData().ReplaceTileToPvp.SetValue(true);

  // The counter "step" holds how many steps the player still has to walk. Usually, a roll of the dice sets it.
  ICounterData& steps = user.GetCounter("step");
  const std::int64_t oldSteps = steps.Amount();
  steps.SetAmount(*user.GetRandom("dice").RandomElement(distances));
  return std::make_unique<Result::Long>(steps.Description, oldSteps, steps.Amount());
}

// The result says that the player's tile has turned into one of the kind "pvp_combat".
AwardResult StartPvpReward::Award(IUser& user) const {
  const TileDescription& tile = user.Metadata().Tiles.Get("pvp_combat");
  user.PvpData().ReplaceTileToPvp.SetValue(false);
  return std::make_unique<RandomTileWeightReward::StandResult>(tile, Empty()->Award(user));
}

// `index` is the number of the server's report on an encounter. The fight and the prize are worked out here.
AwardResult ApplyPvpCombatReward::Apply(IUser& user, std::int64_t index) const {
  PvpCombatResultData* const report = user.ReadOnly().PvpCombatResults.TryGetEvent(index);
  if (!report) throw Framework::KeyNotFoundError(fmt::format("There is no report of the encounter {}", index));

  PvpCombatProcessor::Outcome outcome = PvpCombatProcessor::CalculateCombat(user, *report);
  auto result = std::make_unique<Result>(index);
  result->PvpResultId = outcome.PvpResultId;
  result->CombatResult = std::move(outcome.Combat);
  result->AwardResult = std::move(outcome.Award);
  result->ResultData.Set(*report);
  return result;
}

// The last outcomes decide which rivals the player meets.
AwardResult TrackPvpResultReward::Award(IUser& user) const {
  constexpr int maxOutcomes = 10;  // the state has no room for more
  ListData<BoolData>& outcomes = user.PvpData().PvpResults;
  if (outcomes.Count() >= maxOutcomes) outcomes.RemoveAt(0);  // the oldest
  outcomes.Add().SetValue(IsWin);
  return Result::Instance();
}

void TrackPvpResultReward::DeclareFields(Fields<TrackPvpResultReward> fields) {
  fields("is_win", &TrackPvpResultReward::IsWin, false);
}

AwardResult PvpEndedReward::Award(IUser& user) const {
  PvpData& pvp = user.PvpData();
  pvp.IsPvpScheduled.SetValue(false);
  pvp.PvpAwaiting.SetValue(-1);  // the player waits for no encounter
  pvp.BotCombatId.SetValue(nullptr);
  return Result::Instance();
}

}  // namespace Zendrik::Shared
