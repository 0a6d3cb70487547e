#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// A live event is open for a time, such as a boost that doubles the supplies on the board for two hours.
//
// Its three rewards are awarded automatically. Client and server may award them a different number of times, so these
// rewards should only set values, never add to them.
struct EventDescription : Description {
  using Description::Description;

  RequirementPointer Requirement;  // the event is closed while this isn't met
  RewardPointer OpenReward;
  RewardPointer CloseReward;
  RewardPointer ResetReward;  // awarded whenever the event opens or closes, before the reward for that

  static void DeclareFields(Fields<EventDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<EventDescription>> variants);
};

// A prize on the way through an event. For example, the hunt gives 5 energy at 10 points.
struct Milestone {
  TriggerPointer CompleteTrigger;  // the milestone is reached when this fires
  RewardPointer CompleteReward;

  static void DeclareFields(Fields<Milestone> fields);
};

struct ScheduleEventDescription : EventDescription {
  using EventDescription::EventDescription;

  std::string Schedule;  // its id
  std::vector<Milestone> Milestones;

  static void DeclareFields(Fields<ScheduleEventDescription> fields);
};

// The hunt: an event for which the player collects points on the board, from chests and fights.
struct PveEventDescription : ScheduleEventDescription {
  using ScheduleEventDescription::ScheduleEventDescription;

  std::string Counter;  // the id of the counter with the player's points

  static void DeclareFields(Fields<PveEventDescription> fields);
};

// A tournament: players compete for points, which they get for raids and heists. TournamentDescription has its prizes.
struct TournamentEventDescription : ScheduleEventDescription {
  using ScheduleEventDescription::ScheduleEventDescription;

  std::string Tournament;  // its id

  static void DeclareFields(Fields<TournamentEventDescription> fields);
};

// A boost: an event that is open for as long as its timer has time left. The schedule adds time to the timer, and so do
// prizes. For example, double supplies come for two hours in every seven, and can also be won for ten minutes.
struct MiniEventDescription : EventDescription {
  using EventDescription::EventDescription;

  std::string Timer;  // the id of a counter that holds the remaining time in milliseconds
  std::string Schedule;
  AmountPointer DurationAmount;  // how much time is added when the schedule gets into an active range
  RequirementPointer AddTimeByScheduleRequirement;  // the schedule only adds time while this is met

  static void DeclareFields(Fields<MiniEventDescription> fields);
};

// A boost during which the player gets a prize whenever they have built five more parts of their base.
struct BaseRushEventDescription : MiniEventDescription {
  using MiniEventDescription::MiniEventDescription;

  std::string Quest;  // the id of the quest that gives the prizes

  static void DeclareFields(Fields<BaseRushEventDescription> fields);
};

// A boost during which heists bring more.
struct MegaHeistEventDescription : MiniEventDescription {
  using MiniEventDescription::MiniEventDescription;
};

// A season of the albums. When it ends, its ResetReward empties them.
struct AlbumEventDescription : EventDescription {
  using EventDescription::EventDescription;

  std::string Schedule;
  std::vector<std::string> Albums;

  static void DeclareFields(Fields<AlbumEventDescription> fields);
};

}  // namespace Zendrik::Shared
