#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

using Framework::On;

namespace {

bool CanBeDrawnFrom(const DailyQuestsGroup& group) {
  const auto isEmpty = [](const DailyQuestsTier& tier) { return tier.Quests.empty(); };
  return !group.QuestsTiers.empty() && group.QuestsTiers.size() <= DailyQuestsData::MaxQuestsCount &&
         std::ranges::none_of(group.QuestsTiers, isEmpty);
}

}  // namespace

DailyQuestsData::DailyQuestsData(IUser& user, const DailyQuestsDescription& description)
    : Description(description),
      Quests(*this, "quests", MaxQuestsCount, [&user] { return ReferenceData(user.Metadata().Quests.Enum()); }),
      ActiveQuest(*this, "active_quest", user.Metadata().Quests.Enum()),
      QuestsSchedule(*this, "quests_schedule", user, description.QuestsSchedule),
      MilestonesSchedule(*this, "milestones_schedule", user, description.MilestonesSchedule),
      _user(user) {
  if (description.Groups.empty() || !std::ranges::all_of(description.Groups, CanBeDrawnFrom)) {
    throw Framework::ArgumentError(fmt::format("The daily quests '{}' need groups of 1 to {} tiers, none of them empty",
                                               description.Id(), MaxQuestsCount));
  }
}

const DailyQuestsGroup& DailyQuestsData::GetActiveGroup() const {
  // An update of the game may have removed groups, so the stored index may be too high.
  const auto index = static_cast<std::uint64_t>(MilestonesGroupIndex.Value()) % Description.Groups.size();
  return Description.Groups[index];
}

void DailyQuestsData::Attach() {
  _requirement = Description.Requirement->Observe(_user);
  _requirement->Activate();
  _requirement->OnValueChanged.Subscribe(On<&DailyQuestsData::OnRequirementChanged>(this));
  if (Description.Requirement->IsMet(_user)) Activate();
}

void DailyQuestsData::Detach() {
  Deactivate();
  QuestsSchedule.Deactivate();
  MilestonesSchedule.Deactivate();
  _requirement = nullptr;
}

void DailyQuestsData::OnRequirementChanged(bool /*wasMet*/, bool isMet) {
  OnStateChanged.Raise(isMet);
  if (isMet) {
    Activate();
  } else {
    Deactivate();
  }
}

// While the player was away, each schedule may have moved on: then there are new quests, or new milestones.
void DailyQuestsData::Activate() {
  const bool areQuestsOld = QuestsSchedule.IsChanged();
  QuestsSchedule.Activate();
  const QuestDescription* const running = ActiveQuest.Value();
  if (areQuestsOld) {
    SelectNewQuests();
  } else if (running) {
    Follow(_user.Quests()[*running]);  // the player goes on with the quest that they have begun
  }

  const bool areMilestonesOld = MilestonesSchedule.IsChanged();
  MilestonesSchedule.Activate();
  if (areMilestonesOld) ResetMilestones();

  _questsScheduleChanged = QuestsSchedule.OnChanged.Listen(On<&DailyQuestsData::OnQuestsScheduleChanged>(this));
  _milestonesScheduleChanged =
      MilestonesSchedule.OnChanged.Listen(On<&DailyQuestsData::OnMilestonesScheduleChanged>(this));
}

void DailyQuestsData::Deactivate() {
  _questsScheduleChanged = {};
  _milestonesScheduleChanged = {};
  _questFired = {};
}

// Replaces the quests with those of a new day, and lets the first one begin.
void DailyQuestsData::SelectNewQuests() {
  _questFired = {};  // no longer listens to the old quest
  for (const auto& oldQuest : Quests) {
    if (oldQuest.Value()) _user.Quests()[*oldQuest.Value()].Deactivate();
  }
  Index.SetValue(0);
  Quests.Clear();

  // One quest is drawn from each tier, which is a list of quests. The seed is the number of the day, so all players get
  // the same quests. It isn't changed between the draws, so each tier is drawn with the same random number.
  RandomData& random = _user.GetRandom(Description.Random);
  random.SetSeed(QuestsSchedule.State().Cycle);
  for (const DailyQuestsTier& tier : GetActiveGroup().QuestsTiers) {
    const int count = static_cast<int>(tier.Quests.size());
    // Very rarely, the random number is `count` itself, which isn't the index of any quest.
    const int index = std::min(random.FromRange(0, count, /*incSeed=*/false), count - 1);
    const QuestDescription& quest = _user.Metadata().Quests.Get(tier.Quests[static_cast<std::size_t>(index)]);
    Quests.Add().SetValue(&quest);
  }
  RunQuestAtIndex();
  OnNewQuestsSelected.Raise();
}

void DailyQuestsData::RunQuestAtIndex() {
  const QuestDescription* const next = Index.Value() < Quests.Count() ? Quests[Index.Value()].Value() : nullptr;
  ActiveQuest.SetValue(next);
  if (!next) return;

  QuestData& quest = _user.Quests()[*next];
  quest.Activate();
  const bool isDoneAlready = quest.Is(QuestStateDescription::Enum().Complete);
  if (isDoneAlready) {
    MoveOn();  // to the next quest
  } else {
    Follow(quest);  // moves on when the quest is done
  }
}

void DailyQuestsData::Follow(QuestData& quest) {
  _questFired = quest.OnDone.Listen(On<&DailyQuestsData::MoveOn>(this));
}

void DailyQuestsData::MoveOn() {
  _questFired = {};
  Index.SetValue(Index.Value() + 1);
  OnQuestComplete.Raise();
  RunQuestAtIndex();
}

// The milestones of a group last for one period, such as a week.
void DailyQuestsData::ResetMilestones() {
  Description.ResetReward->Award(_user);
  for (const std::string& quest : GetActiveGroup().Milestones) _user.GetQuest(quest).Deactivate();

  // Each cycle of the schedule, such as a week, uses the next group. RangeState.Index would only matter if a cycle had
  // more than two ranges of time, and no schedule of milestones has. Before the first cycle, Cycle is -1, so `index`
  // may be negative.
  const ScheduleState& state = MilestonesSchedule.State();
  const std::int64_t groupCount = std::ssize(Description.Groups);
  const std::int64_t index = state.Cycle * std::max(state.RangeState.Index, 1) % groupCount;
  MilestonesGroupIndex.SetValue(index < 0 ? index + groupCount : index);

  for (const std::string& quest : GetActiveGroup().Milestones) _user.GetQuest(quest).Activate();
}

}  // namespace Zendrik::Shared
