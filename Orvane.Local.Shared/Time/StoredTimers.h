#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// A timer that is over stays in the player's state until RemoveTimerReward removes it.
namespace Zendrik::Shared {

// Throws an error if there is already a timer with this id, even if it is over.
struct StartTimerReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TimerId;
  AmountPointer Time;  // how long it runs, in milliseconds

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<StartTimerReward> fields);
};

// Does nothing if there is no timer with this id.
struct RemoveTimerReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TimerId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<RemoveTimerReward> fields);
};

// Says which timer hasn't been started, or isn't over yet.
struct TimerCheckLeft : ICheckRequirementLeft {
  explicit TimerCheckLeft(std::string timerId) : TimerId(std::move(timerId)) {}

  std::string TimerId;
};

// Met if there is a timer with this id, even if it is over.
struct TimerStartedRequirement : Requirement {
  std::string TimerId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<TimerStartedRequirement> fields);
};

struct TimerEndRequirement : Requirement {
  std::string TimerId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<TimerEndRequirement> fields);
};

}  // namespace Zendrik::Shared
