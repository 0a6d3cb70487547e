#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"
#include "Orvane.Local.Shared/Descriptions/Results.h"

// An effect on a player's state. A kind of it reads:
//
//   struct QuestFailReward : Reward {
//     struct Result : IAwardResult { ... };
//     AwardResult Award(IUser& user) const override;  // returns std::make_unique<Result>(...)
//     static void DeclareFields(Fields<QuestFailReward> fields);
//   };
namespace Zendrik::Shared {

struct Reward;
using RewardPointer = std::shared_ptr<const Reward>;

// What an award changed, for the screens to show: a tree like that of the reward. It outlives the award, so it holds
// descriptions, ids and copies, never nodes of the state that can be removed.
struct IAwardResult {
  virtual ~IAwardResult() = default;
  // For the searches of Composites.h.
  virtual void ForEachChild(FunctionRef<void(const IAwardResult&)>) const {}
};
using AwardResult = std::unique_ptr<const IAwardResult>;
// One that an event hands to its subscribers, who may keep it.
using SharedAwardResult = std::shared_ptr<const IAwardResult>;

// The base of results that hold the results of several rewards, in the order of their awards.
struct ListAwardResult : IAwardResult {
  std::vector<AwardResult> Results;

  void ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const override;
};

// The base of results that hold the result of one reward.
struct NestedAwardResult : IAwardResult {
  explicit NestedAwardResult(AwardResult inner = nullptr) : InnerAwardResult(std::move(inner)) {}

  AwardResult InnerAwardResult;  // null when nothing was awarded

  void ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const override;
};

struct Reward : IDependentData {
  virtual AwardResult Award(IUser& user) const = 0;
  void CollectInfluences(IUser&, Influences&) const override {}
  // For the searches of Composites.h: every reward that it may award.
  virtual void ForEachChild(FunctionRef<void(const Reward&)>) const {}

  static const RewardPointer& Empty();
  static void DeclareVariants(Variants<RewardPointer> variants);
};

// Both in one, as simple as it gets; either may be null.
RewardPointer operator+(const RewardPointer& first, const RewardPointer& second);

}  // namespace Zendrik::Shared
