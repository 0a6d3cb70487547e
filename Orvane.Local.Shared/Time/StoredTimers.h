#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// Rewards and requirements for timers, which have an id and are stored in the player's state. A timer that is over
// stays there until RemoveTimerReward removes it.
namespace Zendrik::Shared {

// Starts a timer. Throws an error if there is already one with this id, even if it is over. To start it again, remove
// it first.
struct StartTimerReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string TimerId;
  AmountPointer Time;  // how long it runs, in milliseconds

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<StartTimerReward> fields);
};

// Removes a timer. Does nothing if there is none with this id.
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

// Met if there is a timer with this id, and its time is over.
struct TimerEndRequirement : Requirement {
  std::string TimerId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<TimerEndRequirement> fields);
};

}  // namespace Zendrik::Shared
