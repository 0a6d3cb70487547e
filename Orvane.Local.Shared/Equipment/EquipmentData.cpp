#include "Orvane.Local.Shared/Equipment/EquipmentData.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

const GradesInterval& EquipmentData::GradeInterval() const {
  const auto index = static_cast<std::size_t>(GetIntervalIndex());
  if (index == Description.Intervals.size()) throw Framework::IndexError();
  return Description.Intervals[index];
}

EquipmentCollectionData::EquipmentCollectionData(const Metadata& metadata)
    : Current(*this, "current", metadata.EquipmentCollection.Enum()),
      ClaimedRewards(*this, "claimed_rewards", metadata.EquipmentCollection.Enum()) {}

const EquipmentCollectionDescription& EquipmentCollectionData::CurrentCollection() const {
  if (!Current.Value()) throw Framework::InvalidOperationError("The player has no current equipment collection");
  return *Current.Value();
}

void EquipmentCollectionData::SetCompleted(IUser& user, std::string_view equipmentId) {
  const std::string& id = user.Metadata().Equipment.Get(equipmentId).Id();
  IntData& count = CompletedEquipments.ContainsKey(id) ? CompletedEquipments[id] : CompletedEquipments.Add(id);
  count.SetValue(count.Value() + 1);
}

void EquipmentCollectionData::MoveToNextCollection(IUser& user) {
  const int next = CurrentCollection().Index() + 1;
  if (const auto* collection = user.Metadata().EquipmentCollection.Enum().TryFromIndex(next))
    Current.SetValue(collection);
}

bool EquipmentCollectionData::CurrentCollectionCompleted() const {
  const std::vector<std::string>& types = CurrentCollection().EquipmentTypes;
  if (CompletedEquipments.Count() < std::ssize(types)) return false;

  int claimed = 0;
  for (const auto& [collection, isClaimed] : ClaimedRewards) {
    if (!isClaimed.Value()) break;
    ++claimed;
  }
  return std::ranges::none_of(types, [&](const std::string& type) {
    const IntData* count = CompletedEquipments.TryGetValue(type);
    return count && count->Value() < claimed;
  });
}

}  // namespace Zendrik::Shared
