/*
 * Checks only whether the raid's Result has a value, not which one, so a failed raid meets the
 * requirement just as a successful one does.
 */
#include "Orvane.Local.Shared/Raids/HasRaidResultRequirement.h"

#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

RequirementResult HasRaidResultRequirement::Check(IUser& user) const {
  if (user.ReadOnly().Raid.Result.Value().has_value()) return {};
  return CheckLeft::Instance();
}

void HasRaidResultRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  // Result is the only data that Check reads.
  influences.push_back(&user.ReadOnly().Raid.Result);
}

}  // namespace Zendrik::Shared
