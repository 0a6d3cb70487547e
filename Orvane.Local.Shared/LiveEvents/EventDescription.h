#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// Something that is open for a time. Opening and closing both reset it first.
struct EventDescription : Description {
  using Description::Description;

  RequirementPointer Requirement;  // without it the event stays closed
  RewardPointer OpenReward;
  RewardPointer CloseReward;
  RewardPointer ResetReward;

  static void DeclareFields(Fields<EventDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<EventDescription>> variants);
};

struct Milestone {
  TriggerPointer CompleteTrigger;
  RewardPointer CompleteReward;

  static void DeclareFields(Fields<Milestone> fields);
};

// Follows a schedule and runs a chain of milestones.
struct ScheduleEventDescription : EventDescription {
  using EventDescription::EventDescription;

  std::string Schedule;
  std::vector<Milestone> Milestones;

  static void DeclareFields(Fields<ScheduleEventDescription> fields);
};

// Its points are gathered on the board.
struct PveEventDescription : ScheduleEventDescription {
  using ScheduleEventDescription::ScheduleEventDescription;

  std::string Counter;  // the player's points

  static void DeclareFields(Fields<PveEventDescription> fields);
};

struct TournamentEventDescription : ScheduleEventDescription {
  using ScheduleEventDescription::ScheduleEventDescription;

  std::string Tournament;

  static void DeclareFields(Fields<TournamentEventDescription> fields);
};

// Open while a counter holds time, which its schedule and rewards add to.
struct MiniEventDescription : EventDescription {
  using EventDescription::EventDescription;

  std::string Timer;  // the counter
  std::string Schedule;
  AmountPointer DurationAmount;  // what an active range of the schedule adds
  RequirementPointer AddTimeByScheduleRequirement;

  static void DeclareFields(Fields<MiniEventDescription> fields);
};

struct BaseRushEventDescription : MiniEventDescription {
  using MiniEventDescription::MiniEventDescription;

  std::string Quest;

  static void DeclareFields(Fields<BaseRushEventDescription> fields);
};

struct MegaHeistEventDescription : MiniEventDescription {
  using MiniEventDescription::MiniEventDescription;
};

// The season of some albums.
struct AlbumEventDescription : EventDescription {
  using EventDescription::EventDescription;

  std::string Schedule;
  std::vector<std::string> Albums;

  static void DeclareFields(Fields<AlbumEventDescription> fields);
};

}  // namespace Zendrik::Shared
