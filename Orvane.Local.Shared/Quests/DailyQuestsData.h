#pragma once

#include <memory>

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleComponent.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// While its requirement holds, each change of one schedule draws a quest from every tier of the current group; they run
// one after another. Each change of another schedule moves on to another group and its milestone quests.
struct DailyQuestsData : CompositeData {
  static constexpr int MaxQuestsCount = 3;

  DailyQuestsData(IUser& user, const DailyQuestsDescription& description);

  const DailyQuestsDescription& Description;
  ListData<ReferenceData<QuestDescription>> Quests;
  ReferenceData<QuestDescription> ActiveQuest;  // none when all are done
  IntData Index{*this, "index", 0, MaxInt};     // how many are
  LongData MilestonesGroupIndex{*this, "milestones_group_index", 0, MaxLong};
  ScheduleComponent QuestsSchedule;
  ScheduleComponent MilestonesSchedule;

  Framework::Event<> OnNewQuestsSelected;
  Framework::Event<> OnQuestComplete;
  Framework::Event<bool> OnStateChanged;  // of the requirement

  const DailyQuestsGroup& GetActiveGroup() const;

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
