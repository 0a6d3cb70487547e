/*
 * Rewards here start and remove timers in the player's state, and requirements ask about them by
 * id. Starting one stores the time at which it is over, so nothing counts down: a check compares
 * that time with the player's clock.
 */
#include "Orvane.Local.Shared/Time/StoredTimers.h"

#include <memory>

#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult StartTimerReward::Award(IUser& user) const {
  // The length is worked out once, now. If it is 500 at time 1000, the timer is over from 1500 on,
  // even if the amount changes later.
  user.Time().StartStoredTimer(TimerId, Time->GetLong(user));
  return Result::Instance();
}

void StartTimerReward::DeclareFields(Fields<StartTimerReward> fields) {
  fields("timer_id", &StartTimerReward::TimerId);
  fields("time", &StartTimerReward::Time);
}

AwardResult RemoveTimerReward::Award(IUser& user) const {
  user.Time().RemoveStoredTimer(TimerId);
  return Result::Instance();
}

void RemoveTimerReward::DeclareFields(Fields<RemoveTimerReward> fields) {
  fields("timer_id", &RemoveTimerReward::TimerId);
}

RequirementResult TimerStartedRequirement::Check(IUser& user) const {
  if (user.Time().HasStoredTimer(TimerId)) return {};
  return std::make_unique<TimerCheckLeft>(TimerId);
}

void TimerStartedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.Time().TimersData);
}

void TimerStartedRequirement::DeclareFields(Fields<TimerStartedRequirement> fields) {
  fields("timer_id", &TimerStartedRequirement::TimerId);
}

RequirementResult TimerEndRequirement::Check(IUser& user) const {
  // Without a timer of this id, this is false too.
  if (user.Time().IsStoredTimerCompleted(TimerId)) return {};
  return std::make_unique<TimerCheckLeft>(TimerId);
}

void TimerEndRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  // When a timer runs out, only the clock changes, not the stored timers.
  influences.push_back(&user.Time().CurrentTime);
}

void TimerEndRequirement::DeclareFields(Fields<TimerEndRequirement> fields) {
  fields("timer_id", &TimerEndRequirement::TimerId);
}

}  // namespace Zendrik::Shared
