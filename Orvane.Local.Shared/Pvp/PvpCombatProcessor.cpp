#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"

#include "Orvane.Local.Shared/Combats/CombatProcessor.h"
#include "Orvane.Local.Shared/Combats/PowerConverterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

// The damage spread isn't set, so all hits do the same damage.
std::shared_ptr<CombatCharacterData> MakeDuelist(UserPvpResultData& side, PowerConverterDescription::Bonuses bonuses) {
  side.CharacterData.ResetHealth();
  side.CharacterData.Weapon.AttackMultiplier.SetValue(1);  // ApplyMultipliers adds the bonus to this in the copy

  auto duelist = std::make_shared<CombatCharacterData>();
  duelist->Set(side.CharacterData);
  duelist->ApplyMultipliers(bonuses.Damage, bonuses.Defence);
  const bool greets = side.IsDecision(PvpDecisionDescription::Enum().Greet);
  duelist->SetPreparationType(greets ? PreparationType::Greet : PreparationType::PrepareWeapon);
  return duelist;
}

}  // namespace

const PvpCombatDescription& CombatOf(IUser& user) {
  const PvpCombatDescription* const botCombat = user.PvpData().BotCombatId.Value();
  return botCombat ? *botCombat : user.Metadata().PvpCombats.Get("default");
}

std::optional<CombatResult> PvpCombatProcessor::Fight(IUser& user, PvpCombatResultData& pvpData, RandomData& random) {
  const auto [self, enemy] = pvpData.GetUsersData(user.PublicId().Value());
  const PvpDecisionDescription& greet = PvpDecisionDescription::Enum().Greet;
  if (self.IsDecision(greet) && enemy.IsDecision(greet)) return std::nullopt;  // then they don't fight

  // Whoever has more power does more damage in the fight, and takes less.
  const PowerConverterDescription& converter = user.Metadata().PowerConverters.Get("pvp");
  const std::int64_t power = self.UserInfo.GetStat("power");
  const std::int64_t enemyPower = enemy.UserInfo.GetStat("power");
  const auto ally = MakeDuelist(self, converter.Convert(power, enemyPower));
  const auto opponent = MakeDuelist(enemy, converter.Convert(enemyPower, power));

  const std::int64_t distance = CombatOf(user).CombatStartingDistance->GetLong(user);
  // The other player's client works out the same fight, with the sides swapped, and must come to the same result. That
  // is why both use this seed.
  random.SetSeed(pvpData.Seed.Value());
  return CombatProcessor::Calculate({.CombatRewardId = "",
                                     .AllyTeam = {{.CharacterData = ally, .Position = -distance}},
                                     .EnemyTeam = {{.CharacterData = opponent, .Position = distance}},
                                     .Random = &random});
}

PvpCombatProcessor::Outcome PvpCombatProcessor::CalculateCombat(IUser& user, PvpCombatResultData& pvpData) {
  const AirdropRewardsDescription& rewards =
      user.Metadata().AirdropRewards.Get(CombatOf(user).AirdropRewardsDescription);
  AirdropData& airdrop = user.PvpData().AirdropRewards[rewards];
  std::optional<CombatResult> combat = Fight(user, pvpData, user.GetRandom("pvp_combat"));
  if (!combat) return {std::nullopt, airdrop.AwardSplit(user), DealId};  // both have greeted, and share the prize
  if (combat->AlliesSurvived()) return {std::move(combat), airdrop.AwardWin(user), WinId};
  return {std::move(combat), airdrop.AwardLose(user), LoseId};
}

}  // namespace Zendrik::Shared
