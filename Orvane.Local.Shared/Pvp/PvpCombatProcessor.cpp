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

// Duels have no damage spread.
std::shared_ptr<CombatCharacterData> MakeDuelist(UserPvpResultData& side, PowerConverterDescription::Bonuses bonuses) {
  side.CharacterData.ResetHealth();
  side.CharacterData.Weapon.AttackMultiplier.SetValue(1);
  auto duelist = std::make_shared<CombatCharacterData>();
  duelist->Set(side.CharacterData);
  duelist->ApplyMultipliers(bonuses.Damage, bonuses.Defence);
  const bool greets = side.IsDecision(PvpDecisionDescription::Enum().Greet);
  duelist->SetPreparationType(greets ? PreparationType::Greet : PreparationType::PrepareWeapon);
  return duelist;
}

}  // namespace

PvpCombatProcessor::Outcome PvpCombatProcessor::CalculateCombat(IUser& user, PvpCombatResultData& pvpData) {
  const Metadata& metadata = user.Metadata();
  const auto [self, enemy] = pvpData.GetUsersData(user.PublicId().Value());
  const PvpCombatDescription* botCombat = user.PvpData().BotCombatId.Value();
  const PvpCombatDescription& settings = botCombat ? *botCombat : metadata.PvpCombats.Get("default");
  AirdropData& airdrop = user.PvpData().AirdropRewards[metadata.AirdropRewards.Get(settings.AirdropRewardsDescription)];

  const PvpDecisionDescription& greet = PvpDecisionDescription::Enum().Greet;
  if (self.IsDecision(greet) && enemy.IsDecision(greet)) return {std::nullopt, airdrop.AwardSplit(user), DealId};

  const PowerConverterDescription& converter = metadata.PowerConverters.Get("pvp");
  const std::int64_t power = self.UserInfo.GetStat("power");
  const std::int64_t enemyPower = enemy.UserInfo.GetStat("power");
  const auto ally = MakeDuelist(self, converter.Convert(power, enemyPower));
  const auto opponent = MakeDuelist(enemy, converter.Convert(enemyPower, power));
  const std::int64_t distance = settings.CombatStartingDistance->GetLong(user);

  RandomData& random = user.GetRandom("pvp_combat");
  random.SetSeed(pvpData.Seed.Value());
  CombatResult combat = CombatProcessor::Calculate({"", {{ally, -distance}}, {{opponent, distance}}, &random});
  if (combat.AlliesSurvived()) return {std::move(combat), airdrop.AwardWin(user), WinId};
  return {std::move(combat), airdrop.AwardLose(user), LoseId};
}

}  // namespace Zendrik::Shared
