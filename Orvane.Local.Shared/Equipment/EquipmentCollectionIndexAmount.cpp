/*
 * Reads the index of the player's current set and lists the state on which this amount is said to
 * depend.
 */
#include "Orvane.Local.Shared/Equipment/EquipmentCollectionIndexAmount.h"

#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t EquipmentCollectionIndexAmount::GetLong(IUser& user) const {
  const EquipmentCollectionDescription* current = user.EquipmentCollection().Current.Value();
  return current ? current->Index() : 0;
}

// Adds addresses inside the player's own data, so they are valid just as long as that data exists.
void EquipmentCollectionIndexAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.EquipmentCollection().Current);
  influences.push_back(&user.EquipmentCollection().ClaimedRewards);
}

}  // namespace Zendrik::Shared
