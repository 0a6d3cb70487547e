#include "Orvane.Local.Shared/Base/BaseRewards.h"

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult BuildingGradeReward::Award(IUser& user) const {
  BuildingData& building = user.GetBuilding(Building);
  const auto step = static_cast<int>(Grade->GetLong(user));  // by how many grades, in spite of its name
  const int index = building.GradeIndex.Value() + step;
  building.GradeIndex.SetValue(ClampGrade(index, building.Description.TotalGrades(), building.Description));
  return std::make_unique<Result>(building.Description, step);
}

void BuildingGradeReward::CollectInfluences(IUser& user, Influences& influences) const {
  Grade->CollectInfluences(user, influences);
}

void BuildingGradeReward::DeclareFields(Fields<BuildingGradeReward> fields) {
  fields("building", &BuildingGradeReward::Building);
  fields("grade", &BuildingGradeReward::Grade);
}

AwardResult BuildingSetGradeReward::Award(IUser& user) const {
  BuildingData& building = user.GetBuilding(Building);
  const auto index = static_cast<int>(Grade->GetLong(user));
  building.GradeIndex.SetValue(index);
  return std::make_unique<Result>(building.Description, index);
}

void BuildingSetGradeReward::CollectInfluences(IUser& user, Influences& influences) const {
  Grade->CollectInfluences(user, influences);
}

void BuildingSetGradeReward::DeclareFields(Fields<BuildingSetGradeReward> fields) {
  fields("building", &BuildingSetGradeReward::Building);
  fields("grade", &BuildingSetGradeReward::Grade);
}

// Repairs one of the chests in the player's base, which raids have damaged. In code, a base is a builder.
AwardResult BuilderRepairReward::Award(IUser& user) const {
  if (!Chest) throw Framework::NullArgumentError("number");  // the configuration doesn't say which chest is meant

  BuildingDamageData& damage = user.RaidChestsDamage();
  ChestDamageData& chest = damage.Chests[*Chest];
  chest.Repair();
  chest.Exploded.SetValue(false);
  chest.Attacker.Reset();
  damage.TryResetDamagedBuilderData();  // this may have been the last damaged chest
  return Result::Instance();
}

void BuilderRepairReward::DeclareFields(Fields<BuilderRepairReward> fields) {
  fields("number", &BuilderRepairReward::Chest);
}

AwardResult ResetDamagedBuilderDataReward::Award(IUser& user) const {
  user.RaidChestsDamage().TryResetDamagedBuilderData();
  return Result::Instance();
}

// Moves the player to another base. In code, a base is a builder.
AwardResult SetCurrentBuilderReward::Award(IUser& user) const {
  const BuilderDescription& next = user.GetBuilder(Builder).Description;
  const BuilderDescription* const current = user.CurrentBuilder().Value();

  // As long as the new base has no finished stage, raids damage the last finished base.
  const bool isFinished = current && BuilderIsFinalGrade(user, *current);
  if (isFinished) user.LastCompletedBuilder().SetValue(current);

  user.CurrentBuilder().SetValue(&next);
  return std::make_unique<Result>(next);
}

void SetCurrentBuilderReward::DeclareFields(Fields<SetCurrentBuilderReward> fields) {
  fields("building", &SetCurrentBuilderReward::Builder);
}

AwardResult SetCurrentBuilderSeenReward::Award(IUser& user) const {
  BuilderData& builder = GetCurrentBuilder(user);
  builder.IsSeen.SetValue(true);
  return std::make_unique<Result>(builder.Description);
}

// Gives the player as many gifts as they have points for. `Reward` is what a gift brings, and takes away the points
// that it costs. So this ends when too few are left.
AwardResult CollectionNpcsAllReward::Award(IUser& user) const {
  constexpr int maxGifts = 1000;
  const RequirementPointer hasEnoughPoints = AtLeast(CompletePoints, ActivationPoints);
  auto result = std::make_unique<Result>();
  for (int gift = 0; gift < maxGifts; ++gift) {
    if (!hasEnoughPoints->IsMet(user)) return result;

    // Counted before the gift is given, because how much it brings may depend on counters that it changes.
    for (const auto& [counter, gain] : GetCountersValues(*Reward, user)) {
      const std::int64_t* const sumBefore = result->CounterAmounts.Find(counter);
      result->CounterAmounts.Set(counter, sumBefore ? *sumBefore + gain : gain);
    }
    Reward->Award(user);
  }

  // `Reward` doesn't take any points away, so the player would get gifts for ever.
  throw Framework::InvalidOperationError("CollectionNpcsAllReward: loop overflow reached");
}

void CollectionNpcsAllReward::CollectInfluences(IUser& user, Influences& influences) const {
  ActivationPoints->CollectInfluences(user, influences);
  CompletePoints->CollectInfluences(user, influences);
  Reward->CollectInfluences(user, influences);
}

void CollectionNpcsAllReward::DeclareFields(Fields<CollectionNpcsAllReward> fields) {
  fields("activation_points", &CollectionNpcsAllReward::ActivationPoints);
  fields("complete_points", &CollectionNpcsAllReward::CompletePoints);
  fields("reward", &CollectionNpcsAllReward::Reward, Empty());
}

}  // namespace Zendrik::Shared
