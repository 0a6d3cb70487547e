/*
 * Ties the names in the configuration to the members of each kind of event, and lists the kinds
 * themselves. Each derived kind that declares fields here first calls the function of its base, so
 * the requirement and the three rewards are declared for all of them. A mega heist adds no fields
 * and inherits those of a mini event.
 */
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"

namespace Zendrik::Shared {

void EventDescription::DeclareFields(Fields<EventDescription> fields) {
  fields("requirement", &EventDescription::Requirement);
  fields("open_reward", &EventDescription::OpenReward, Reward::Empty());
  fields("close_reward", &EventDescription::CloseReward, Reward::Empty());
  fields("reset_reward", &EventDescription::ResetReward, Reward::Empty());
}

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void EventDescription::DeclareVariants(Variants<DescriptionEntry<EventDescription>> variants) {
  // Removing or moving an entry shifts others too. Without "base_rush_event", "mega_heist_event"
  // would go from fourth to third place, and a configuration compiled before that would be read as
  // the wrong kinds.
  variants.Add<PveEventDescription>("pve_event");
  variants.Add<TournamentEventDescription>("tournament_event");
  variants.Add<BaseRushEventDescription>("base_rush_event");
  variants.Add<MegaHeistEventDescription>("mega_heist_event");
  variants.Add<AlbumEventDescription>("album_event");
  variants.Add<MiniEventDescription>("mini_event");
}

void Milestone::DeclareFields(Fields<Milestone> fields) {
  fields("complete_trigger", &Milestone::CompleteTrigger);
  fields("complete_reward", &Milestone::CompleteReward);
}

void ScheduleEventDescription::DeclareFields(Fields<ScheduleEventDescription> fields) {
  EventDescription::DeclareFields(fields);
  fields("schedule", &ScheduleEventDescription::Schedule);
  fields("milestones", &ScheduleEventDescription::Milestones);
}

void PveEventDescription::DeclareFields(Fields<PveEventDescription> fields) {
  ScheduleEventDescription::DeclareFields(fields);
  fields("counter", &PveEventDescription::Counter);
}

void TournamentEventDescription::DeclareFields(Fields<TournamentEventDescription> fields) {
  ScheduleEventDescription::DeclareFields(fields);
  fields("tournament", &TournamentEventDescription::Tournament);
}

void MiniEventDescription::DeclareFields(Fields<MiniEventDescription> fields) {
  using Self = MiniEventDescription;
  EventDescription::DeclareFields(fields);
  fields("timer", &Self::Timer);
  fields("schedule", &Self::Schedule);
  // The name differs from the member's: this is an amount that is worked out for a user, not a
  // fixed number.
  fields("duration", &Self::DurationAmount);
  // With this fallback, the schedule adds time without a further condition.
  fields("add_time_by_schedule_requirement", &Self::AddTimeByScheduleRequirement, Requirement::True());
}

void BaseRushEventDescription::DeclareFields(Fields<BaseRushEventDescription> fields) {
  MiniEventDescription::DeclareFields(fields);
  fields("quest", &BaseRushEventDescription::Quest);
}

void AlbumEventDescription::DeclareFields(Fields<AlbumEventDescription> fields) {
  EventDescription::DeclareFields(fields);
  fields("schedule", &AlbumEventDescription::Schedule);
  fields("albums", &AlbumEventDescription::Albums);
}

}  // namespace Zendrik::Shared
