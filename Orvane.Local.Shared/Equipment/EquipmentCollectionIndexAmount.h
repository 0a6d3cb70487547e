#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The index of the set of equipment that the player is completing now, from 0. It is also 0 if there is no current set.
struct EquipmentCollectionIndexAmount final : Singleton<EquipmentCollectionIndexAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
