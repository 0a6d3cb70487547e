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
  const auto step = static_cast<int>(Grade->GetLong(user));
  building.GradeIndex.SetValue(
      ClampGrade(building.GradeIndex.Value() + step, building.Description.TotalGrades(), building.Description));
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

AwardResult BuilderRepairReward::Award(IUser& user) const {
  if (!Chest) throw Framework::NullArgumentError("number");
  BuildingDamageData& damage = user.RaidChestsDamage();
  ChestDamageData& chest = damage.Chests[*Chest];
  chest.Repair();
  chest.Exploded.SetValue(false);
  chest.Attacker.Reset();
  damage.TryResetDamagedBuilderData();
  return Result::Instance();
}

void BuilderRepairReward::DeclareFields(Fields<BuilderRepairReward> fields) {
  fields("number", &BuilderRepairReward::Chest);
}

AwardResult ResetDamagedBuilderDataReward::Award(IUser& user) const {
  user.RaidChestsDamage().TryResetDamagedBuilderData();
  return Result::Instance();
}

AwardResult SetCurrentBuilderReward::Award(IUser& user) const {
  const BuilderDescription& next = user.GetBuilder(Builder).Description;
  const BuilderDescription* current = user.CurrentBuilder().Value();
  if (current && BuilderIsFinalGrade(user, *current)) user.LastCompletedBuilder().SetValue(current);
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

AwardResult CollectionNpcsAllReward::Award(IUser& user) const {
  constexpr int MaxRounds = 1000;
  const RequirementPointer goesOn = AtLeast(CompletePoints, ActivationPoints);
  auto result = std::make_unique<Result>();
  for (int round = 0; round < MaxRounds; ++round) {
    if (!goesOn->IsMet(user)) return result;
    for (const auto& [counter, gain] : GetCountersValues(*Reward, user)) {
      const std::int64_t* sum = result->CounterAmounts.Find(counter);
      result->CounterAmounts.Set(counter, (sum ? *sum : 0) + gain);
    }
    Reward->Award(user);
  }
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
