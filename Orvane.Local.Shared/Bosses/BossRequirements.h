#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// Met if the player has fought this boss, whoever has won, and hasn't got the reward for the fight yet.
struct BossActivityRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::BossDescription& bossDescription) : BossDescription(bossDescription) {}

    const Shared::BossDescription& BossDescription;
  };

  std::string BossId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BossActivityRequirement> fields);
};

// Met if the player has beaten this boss, and hasn't got the reward yet.
struct BossKilledRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::BossDescription& bossDescription) : BossDescription(bossDescription) {}

    const Shared::BossDescription& BossDescription;
  };

  std::string BossId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BossKilledRequirement> fields);
};

}  // namespace Zendrik::Shared
