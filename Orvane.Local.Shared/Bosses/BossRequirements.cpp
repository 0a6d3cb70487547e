/*
 * Tells how far the player is with a boss from two flags in its BossData. BossData::Select sets
 * Active, a won fight sets Killed, and Complete clears both. So after a lost fight, only the first
 * requirement is met.
 */
#include "Orvane.Local.Shared/Bosses/BossRequirements.h"

#include <memory>

#include "Orvane.Local.Shared/Bosses/BossData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult BossActivityRequirement::Check(IUser& user) const {
  const BossData& boss = user.GetBoss(BossId);
  // An empty result means that the requirement is met.
  if (boss.Active.Value()) return {};
  return std::make_unique<CheckLeft>(boss.Description);
}

void BossActivityRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  // Lists the whole boss, while BossKilledRequirement lists just the flag that it reads.
  influences.push_back(&user.GetBoss(BossId));
}

void BossActivityRequirement::DeclareFields(Fields<BossActivityRequirement> fields) {
  fields("boss_id", &BossActivityRequirement::BossId);
}

RequirementResult BossKilledRequirement::Check(IUser& user) const {
  const BossData& boss = user.GetBoss(BossId);
  if (boss.Killed.Value()) return {};
  return std::make_unique<CheckLeft>(boss.Description);
}

void BossKilledRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetBoss(BossId).Killed);
}

void BossKilledRequirement::DeclareFields(Fields<BossKilledRequirement> fields) {
  fields("boss_id", &BossKilledRequirement::BossId);
}

}  // namespace Zendrik::Shared
