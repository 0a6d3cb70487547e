#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Influences.h"
#include "Orvane.Local.Shared/Descriptions/Results.h"

// A reward changes the player's state. Most give something, such as {"counter": ["energy", 5]}, but a reward may also
// take something away or open a feature. A new kind of reward looks like this:
//
//   struct QuestFailReward : Reward {
//     struct Result : IAwardResult { ... };
//     AwardResult Award(IUser& user) const override;  // returns std::make_unique<Result>(...)
//     static void DeclareFields(Fields<QuestFailReward> fields);
//   };
namespace Zendrik::Shared {

struct Reward;
using RewardPointer = std::shared_ptr<const Reward>;

// Says what a reward has changed, so that screens can show it. If a reward consists of several, so does its result.
//
// A result is kept for longer than the award takes. So it may contain descriptions, ids and copies, but no references
// to parts of the player's state that can be removed.
struct IAwardResult {
  virtual ~IAwardResult() = default;
  // Lets code search a result for parts of a certain kind (Composites.h).
  virtual void ForEachChild(FunctionRef<void(const IAwardResult&)>) const {}
};
using AwardResult = std::unique_ptr<const IAwardResult>;
// A result that several subscribers of an event get and may keep.
using SharedAwardResult = std::shared_ptr<const IAwardResult>;

// The results of several rewards, in the order in which these were awarded.
struct ListAwardResult : IAwardResult {
  std::vector<AwardResult> Results;

  void ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const override;
};

struct NestedAwardResult : IAwardResult {
  explicit NestedAwardResult(AwardResult inner = nullptr) : InnerAwardResult(std::move(inner)) {}

  AwardResult InnerAwardResult;  // null if nothing was awarded

  void ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const override;
};

struct Reward : IDependentData {
  virtual AwardResult Award(IUser& user) const = 0;
  // By default, observers of a reward have nothing to watch.
  void CollectInfluences(IUser&, Influences&) const override {}
  // Lets code search a reward for parts of a certain kind (Composites.h).
  virtual void ForEachChild(FunctionRef<void(const Reward&)>) const {}

  // Returns a reward that changes nothing.
  static const RewardPointer& Empty();
  static void DeclareVariants(Variants<RewardPointer> variants);
};

// Returns a reward that awards `first`, and then `second`. If one of the two is null, returns the other one.
RewardPointer operator+(const RewardPointer& first, const RewardPointer& second);

}  // namespace Zendrik::Shared
