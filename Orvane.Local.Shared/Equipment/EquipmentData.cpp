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

// An update may have taken the last grades away. The limit of GradeIndex lies one above the last.
bool EquipmentData::TryReadValue(const Framework::IValue& value) {
  if (!CompositeData::TryReadValue(value)) return false;
  GradeIndex.SetValue(std::min(GradeIndex.Value(), std::max(Description.TotalGrades() - 1, 0)));
  return true;
}

EquipmentCollectionData::EquipmentCollectionData(const Metadata& metadata)
    : Current(*this, "current", metadata.EquipmentCollection.Enum()),
      ClaimedRewards(*this, "claimed_rewards", metadata.EquipmentCollection.Enum()) {}

const EquipmentCollectionDescription& EquipmentCollectionData::CurrentCollection() const {
  if (!Current.Value()) throw Framework::InvalidOperationError("The player has no current equipment collection");
  return *Current.Value();
}

void EquipmentCollectionData::SetCompleted(IUser& user, std::string_view equipmentId) {
  const std::string& id = user.Metadata().Equipment.Get(equipmentId).Id();  // throws an error if there is no such id
  IntData& count = CompletedEquipments.ContainsKey(id) ? CompletedEquipments[id] : CompletedEquipments.Add(id);
  count.SetValue(count.Value() + 1);
}

void EquipmentCollectionData::MoveToNextCollection(IUser& user) {
  const int next = CurrentCollection().Index() + 1;
  const auto* const collection = user.Metadata().EquipmentCollection.Enum().TryFromIndex(next);
  if (collection) Current.SetValue(collection);
}

// The current set is complete once upgrades have led all pieces of equipment to it.
bool EquipmentCollectionData::CurrentCollectionCompleted() const {
  // CompletedEquipments counts how often upgrades have moved each piece on to the next set.
  const std::vector<std::string>& pieces = CurrentCollection().EquipmentTypes;
  if (CompletedEquipments.Count() < std::ssize(pieces)) return false;  // pieces without an entry have never moved on

  // The player has claimed all sets before the current one. New players wear the first set, which counts as claimed,
  // and the second is their current one. So a piece has reached the current set once it has moved on `claimedSets`
  // times.
  int claimedSets = 0;
  for (const auto& [collection, isClaimed] : ClaimedRewards) {
    if (!isClaimed.Value()) break;
    ++claimedSets;
  }
  return std::ranges::none_of(pieces, [&](const std::string& piece) {
    const IntData* const reachedSets = CompletedEquipments.TryGetValue(piece);  // exists, because of the check above
    return reachedSets && reachedSets->Value() < claimedSets;
  });
}

}  // namespace Zendrik::Shared
