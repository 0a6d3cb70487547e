/*
 * Answers questions about the player's encounter from two sources: the server's current state, and
 * the results whose rewards are still due.
 */
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Game::PvpExtensions {
namespace {

using Stage = Shared::PvpStateData::PvpState;

// Returns the first result whose reward the player hasn't got yet. If the player has got two, this is the result 2.
const Shared::PvpCombatResultData* UnusedResult(const Shared::IUser& user) {
  const std::int64_t appliedCount = user.GetCounter("pvp_applied_count").Amount();
  // The count serves as the index of the next result, so it has to grow by one per reward.
  return user.ReadOnly().PvpCombatResults.TryGetEvent(appliedCount);
}

}  // namespace

Shared::PvpStateData& ServerState(const Shared::IUser& user) {
  return user.ReadOnly().PvpCombat.State;
}

bool AllowsDecision(const Shared::IUser& user) {
  const Stage stage = ServerState(user).State();
  // After both players have chosen, DecisionModel therefore still accepts a changed decision.
  return stage == Stage::MakingDecision || stage == Stage::MakingDecisionSpeedUp;
}

bool HasUnusedPvpResult(const Shared::IUser& user) {
  return UnusedResult(user) != nullptr;
}

const Shared::PvpUserInfo* GetEnemyPvpUserInfo(const Shared::IUser& user) {
  // The result comes first, because the state may already be None while the reward is due.
  if (const auto* result = UnusedResult(user)) return &result->GetEnemyData(user.PublicId().Value()).UserInfo;

  // This relies on the order of the enum's values.
  const bool isMeetingSomebody = ServerState(user).State() >= Stage::WaitForPlayerReady;
  return isMeetingSomebody ? &user.ReadOnly().PvpCombat.Opponent : nullptr;
}

}  // namespace Zendrik::Game::PvpExtensions
