/*
 * Decides whether a quest is active or complete from the state in the player's record of it. An
 * empty result means that the requirement is met; otherwise the result carries the description of
 * the quest that isn't in the wanted state.
 */
#include "Orvane.Local.Shared/Quests/QuestRequirements.h"

#include <memory>

#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult QuestActiveRequirement::Check(IUser& user) const {
  const QuestData& quest = user.GetQuest(Quest);
  // A quest without a stored state counts as Inactive, so it doesn't pass.
  if (quest.Is(QuestStateDescription::Enum().Active)) return {};
  return std::make_unique<CheckLeft>(quest.Description);
}

void QuestActiveRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  // Check reads nothing else that changes, so the result can only change with this state.
  influences.push_back(&user.GetQuest(Quest).StateReferenceData);
}

void QuestActiveRequirement::DeclareFields(Fields<QuestActiveRequirement> fields) {
  fields("quest", &QuestActiveRequirement::Quest);
}

RequirementResult QuestCompleteRequirement::Check(IUser& user) const {
  const QuestData& quest = user.GetQuest(Quest);
  if (quest.Is(QuestStateDescription::Enum().Complete)) return {};
  return std::make_unique<CheckLeft>(quest.Description);
}

void QuestCompleteRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetQuest(Quest).StateReferenceData);
}

void QuestCompleteRequirement::DeclareFields(Fields<QuestCompleteRequirement> fields) {
  fields("quest", &QuestCompleteRequirement::Quest);
}

}  // namespace Zendrik::Shared
