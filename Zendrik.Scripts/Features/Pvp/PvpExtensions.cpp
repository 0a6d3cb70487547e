#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Game::PvpExtensions {
namespace {

using Stage = Shared::PvpStateData::PvpState;

const Shared::PvpCombatResultData* UnusedResult(const Shared::IUser& user) {
  return user.ReadOnly().PvpCombatResults.TryGetEvent(user.GetCounter("pvp_applied_count").Amount());
}

}  // namespace

Shared::PvpStateData& ServerState(const Shared::IUser& user) {
  return user.ReadOnly().PvpCombat.State;
}

bool AllowsDecision(const Shared::IUser& user) {
  const Stage stage = ServerState(user).State();
  return stage == Stage::MakingDecision || stage == Stage::MakingDecisionSpeedUp;
}

bool HasUnusedPvpResult(const Shared::IUser& user) {
  return UnusedResult(user) != nullptr;
}

const Shared::PvpUserInfo* GetEnemyPvpUserInfo(const Shared::IUser& user) {
  if (const auto* result = UnusedResult(user)) return &result->GetEnemyData(user.PublicId().Value()).UserInfo;
  return ServerState(user).State() < Stage::WaitForPlayerReady ? nullptr : &user.ReadOnly().PvpCombat.Opponent;
}

}  // namespace Zendrik::Game::PvpExtensions
