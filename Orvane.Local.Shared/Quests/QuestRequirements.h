/*
 * Two requirements on the state of one quest, which is looked up by its id at each check. Both
 * report an unmet check through a CheckLeft that names the quest, and both give the quest's state
 * as their influence.
 */
#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met only while the quest is active, so no longer once it is complete, claimed or failed.
struct QuestActiveRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::QuestDescription& questDescription) : QuestDescription(questDescription) {}

    // A reference, not a copy: the description has to outlive this result.
    const Shared::QuestDescription& QuestDescription;
  };

  std::string Quest;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<QuestActiveRequirement> fields);
};

// Met if the player has done the quest, unless they have also claimed its reward.
struct QuestCompleteRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::QuestDescription& questDescription) : QuestDescription(questDescription) {}

    const Shared::QuestDescription& QuestDescription;
  };

  std::string Quest;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<QuestCompleteRequirement> fields);
};

}  // namespace Zendrik::Shared
