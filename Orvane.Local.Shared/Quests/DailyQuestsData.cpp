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
  return !group.QuestsTiers.empty() && group.QuestsTiers.size() <= DailyQuestsData::MaxQuestsCount &&
         std::ranges::none_of(group.QuestsTiers, [](const DailyQuestsTier& tier) { return tier.Quests.empty(); });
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
  // The stored index may come from a configuration that had more groups.
  return Description.Groups[static_cast<std::uint64_t>(MilestonesGroupIndex.Value()) % Description.Groups.size()];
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

void DailyQuestsData::OnRequirementChanged(bool, bool isMet) {
  OnStateChanged.Raise(isMet);
  isMet ? Activate() : Deactivate();
}

void DailyQuestsData::Activate() {
  const bool questsAreOld = QuestsSchedule.IsChanged();
  QuestsSchedule.Activate();
  if (questsAreOld) {
    SelectNewQuests();
  } else if (const QuestDescription* running = ActiveQuest.Value()) {
    Follow(_user.Quests()[*running]);
  }

  const bool milestonesAreOld = MilestonesSchedule.IsChanged();
  MilestonesSchedule.Activate();
  if (milestonesAreOld) ResetMilestones();

  _questsScheduleChanged = QuestsSchedule.OnChanged.Listen(On<&DailyQuestsData::OnQuestsScheduleChanged>(this));
  _milestonesScheduleChanged =
      MilestonesSchedule.OnChanged.Listen(On<&DailyQuestsData::OnMilestonesScheduleChanged>(this));
}

void DailyQuestsData::Deactivate() {
  _questsScheduleChanged = {};
  _milestonesScheduleChanged = {};
  _questFired = {};
}

void DailyQuestsData::SelectNewQuests() {
  _questFired = {};
  for (const auto& listed : Quests) {
    if (listed.Value()) _user.Quests()[*listed.Value()].Deactivate();
  }
  Index.SetValue(0);
  Quests.Clear();

  // The cycle alone decides: every player has the same quests, and every tier is drawn with the same number.
  RandomData& random = _user.GetRandom(Description.Random);
  random.SetSeed(QuestsSchedule.State().Cycle);
  for (const DailyQuestsTier& tier : GetActiveGroup().QuestsTiers) {
    const int count = static_cast<int>(tier.Quests.size());
    const auto drawn = static_cast<std::size_t>(std::min(random.FromRange(0, count, false), count - 1));
    const QuestDescription& quest = _user.Metadata().Quests.Get(tier.Quests[drawn]);
    Quests.Add().SetValue(&quest);
  }
  RunQuestAtIndex();
  OnNewQuestsSelected.Raise();
}

void DailyQuestsData::RunQuestAtIndex() {
  const QuestDescription* next = Index.Value() < Quests.Count() ? Quests[Index.Value()].Value() : nullptr;
  ActiveQuest.SetValue(next);
  if (!next) return;

  QuestData& quest = _user.Quests()[*next];
  quest.Activate();
  // One that is met from its start has fired already.
  quest.Is(QuestStateDescription::Enum().Complete) ? MoveOn() : Follow(quest);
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

void DailyQuestsData::ResetMilestones() {
  Description.ResetReward->Award(_user);
  for (const std::string& quest : GetActiveGroup().Milestones) _user.GetQuest(quest).Deactivate();

  const ScheduleState& state = MilestonesSchedule.State();
  const std::int64_t count = std::ssize(Description.Groups);
  const std::int64_t index = state.Cycle * std::max(state.RangeState.Index, 1) % count;
  MilestonesGroupIndex.SetValue(index < 0 ? index + count : index);  // the cycle is -1 before the start

  for (const std::string& quest : GetActiveGroup().Milestones) _user.GetQuest(quest).Activate();
}

}  // namespace Zendrik::Shared
