#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// Which set the player is collecting; 0 before the first.
struct EquipmentCollectionIndexAmount final : Singleton<EquipmentCollectionIndexAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
