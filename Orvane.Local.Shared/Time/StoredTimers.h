#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The rewards and requirements of the player's named timers. A timer is there until it is removed, even after its end.
namespace Zendrik::Shared {

// Throws when the timer is there already: to start it anew, remove it first.
struct StartTimerReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TimerId;
  AmountPointer Time;  // its length

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<StartTimerReward> fields);
};

struct RemoveTimerReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TimerId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<RemoveTimerReward> fields);
};

struct TimerCheckLeft : ICheckRequirementLeft {
  explicit TimerCheckLeft(std::string timerId) : TimerId(std::move(timerId)) {}

  std::string TimerId;
};

struct TimerStartedRequirement : Requirement {
  std::string TimerId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<TimerStartedRequirement> fields);
};

// Its observers look again when the time moves, not when the timer is started or removed.
struct TimerEndRequirement : Requirement {
  std::string TimerId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<TimerEndRequirement> fields);
};

}  // namespace Zendrik::Shared
