#pragma once

#include <memory>

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleComponent.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// The player's daily quests. Every day brings new ones, and the player does them one after another. The milestones are
// further quests, which all run at the same time and last for a week. After that, those of the next group begin.
struct DailyQuestsData : CompositeData {
  static constexpr int MaxQuestsCount = 3;

  DailyQuestsData(IUser& user, const DailyQuestsDescription& description);

  const DailyQuestsDescription& Description;
  ListData<ReferenceData<QuestDescription>> Quests;                            // today's
  ReferenceData<QuestDescription> ActiveQuest;                                 // null when the player has done them all
  IntData Index{*this, "index", 0, MaxInt};                                    // how many of them the player has done
  LongData MilestonesGroupIndex{*this, "milestones_group_index", 0, MaxLong};  // the index of the current group
  ScheduleComponent QuestsSchedule;
  ScheduleComponent MilestonesSchedule;

  Framework::Event<> OnNewQuestsSelected;
  Framework::Event<> OnQuestComplete;
  Framework::Event<bool> OnStateChanged;  // the requirement is met from now on, or no longer

  const DailyQuestsGroup& GetActiveGroup() const;

  // The quests only run between Attach and Detach, which are called when the player enters and leaves the game, and
  // only while their requirement is met.
  void Attach();
  void Detach();

 private:
  void OnRequirementChanged(bool, bool isMet);
  void Activate();
  void Deactivate();
  void OnQuestsScheduleChanged(const ScheduleDescription&, const ScheduleState&) { SelectNewQuests(); }
  void OnMilestonesScheduleChanged(const ScheduleDescription&, const ScheduleState&) { ResetMilestones(); }
  void SelectNewQuests();
  void ResetMilestones();
  void RunQuestAtIndex();
  void Follow(QuestData& quest);
  void MoveOn();

  IUser& _user;
  std::unique_ptr<StateObserver> _requirement;
  Framework::Subscription _questsScheduleChanged;
  Framework::Subscription _milestonesScheduleChanged;
  Framework::Subscription _questFired;
};

}  // namespace Zendrik::Shared
