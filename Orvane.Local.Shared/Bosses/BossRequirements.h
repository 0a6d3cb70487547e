#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// The boss has been met on the current path, and its reward is not yet taken.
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
