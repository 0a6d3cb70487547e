#include "Orvane.Local.Shared/Bosses/BossRewards.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::vector<BossData*> RandomBossReward::ListedBosses(IUser& user) const {
  std::vector<BossData*> listed;
  for (const auto& [description, boss] : user.CurrentPath().Bosses) {
    if (std::ranges::find(Bosses, description.Id()) != Bosses.end()) listed.push_back(&boss);
  }
  return listed;
}

BossData& RandomBossReward::ChooseBoss(IUser& user) const {
  // If the player has lost to a boss, the same one comes again.
  for (const auto& [description, boss] : user.CurrentPath().Bosses) {
    if (boss.Selected.Value()) return boss;
  }

  // Otherwise, one is drawn. Bosses whose requirement isn't met only come if there are no others.
  const std::vector<BossData*> listed = ListedBosses(user);
  std::vector<BossData*> candidates;
  for (BossData* boss : listed) {
    if (boss->Description.Requirement->IsMet(user)) candidates.push_back(boss);
  }
  if (candidates.empty()) candidates = listed;

  RandomData& random = user.GetRandom(Random);
  const std::int64_t seedBefore = random.Seed();
  const auto weightOf = [&](const BossData* boss) { return boss->Description.Weight->GetLong(user); };
  if (BossData* const* const drawn = random.RandomByWeight(candidates, weightOf)) return **drawn;

  // No boss has a weight above 0. The attempt to draw one has changed the seed, so the old seed is restored.
  random.SetSeed(seedBefore);
  throw Framework::InvalidOperationError(fmt::format("No boss can be drawn from [{}]", fmt::join(Bosses, ", ")));
}

AwardResult RandomBossReward::Award(IUser& user) const {
  BossData& boss = ChooseBoss(user);
  boss.Select();
  return std::make_unique<Result>(boss.Fight(), boss.Description);
}

void RandomBossReward::CollectInfluences(IUser& user, Influences& influences) const {
  for (BossData* boss : ListedBosses(user)) influences.push_back(&boss->Selected);
}

void RandomBossReward::DeclareFields(Fields<RandomBossReward> fields) {
  fields("random", &RandomBossReward::Random);
  fields("bosses", &RandomBossReward::Bosses);
}

AwardResult CompleteBossReward::Award(IUser& user) const {
  user.GetBoss(BossId).Complete();
  return std::make_unique<Result>(BossId);
}

void CompleteBossReward::DeclareFields(Fields<CompleteBossReward> fields) {
  fields("boss_id", &CompleteBossReward::BossId);
}

}  // namespace Zendrik::Shared
