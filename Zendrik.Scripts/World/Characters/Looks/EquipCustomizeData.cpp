/*
 * Turns the equipment of the player, of an opponent or of a whole set into one kind of list, whose
 * slots name an item, the number of its look and the set that look belongs to. Activated slots
 * copy these values again when the player's item changes, while the others keep what they were
 * given. SkinStyleDataProvider holds one such list per character and replaces it as a whole.
 */
#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"

#include <algorithm>

#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"

namespace Zendrik::Game {

// Reads the values at once, so the slot can be used without Activate and then keeps the look of
// this moment.
EquipSlotData::EquipSlotData(Shared::EquipmentData& equipment)
    : ItemType(equipment.Description.Id()), _equipment(&equipment) {
  OnDataChanged();
}

void EquipSlotData::Activate() {
  if (!_equipment) return;  // the values are fixed
  // CallOnCreate catches up with changes since the constructor ran. The callback holds `this`, so
  // the slot must stay at its address, which the unique_ptrs in EquipCustomizeData ensure.
  _observer.emplace(*_equipment, [this] { OnDataChanged(); }, Shared::DataObserverOptions::CallOnCreate);
}

void EquipSlotData::OnDataChanged() {
  // The set comes first, so that a listener of IntervalIndex already finds the set that belongs to
  // the new look.
  CollectionId.SetValue(_equipment->GradeInterval().EquipmentCollectionId);
  IntervalIndex.SetValue(_equipment->GetIntervalIndex());
}

EquipCustomizeData EquipCustomizeData::OfPlayer(Shared::IUser& user) {
  EquipCustomizeData data;
  for (const Shared::EquipmentDescription& item : user.Metadata().Equipment) {
    if (item.Id() == WeaponItemType) continue;  // the weapon is added below
    // Once Activate was called, the slot changes with the item, for example when it is upgraded.
    data._slots.emplace_back(std::make_unique<EquipSlotData>(user.GetEquipment(item.Id())))->Activate();
  }
  data._weapon = std::make_unique<EquipSlotData>(user.GetEquipment(WeaponItemType));
  data._weapon->Activate();
  return data;
}

EquipCustomizeData EquipCustomizeData::OfOpponent(const Shared::ListData<Shared::PvpEquipmentData>& equipments,
                                                  const Shared::Metadata& metadata) {
  EquipCustomizeData data;
  // Goes through the configuration, not the server's list, so each configured item gets a slot and
  // unknown ids drop out. An id listed twice takes its last entry.
  for (const Shared::EquipmentDescription& item : metadata.Equipment) {
    int lookIndex = 0;  // in `Intervals`, which lists the item's looks
    for (const Shared::PvpEquipmentData& worn : equipments) {
      if (worn.Id.Value() == item.Id()) lookIndex = worn.GradeIntervalIndex.Value();
    }
    // With three looks, 7 becomes 2 and -1 becomes 0. An item needs at least one look.
    lookIndex = std::clamp(lookIndex, 0, static_cast<int>(item.Intervals.size()) - 1);

    auto slot = std::make_unique<EquipSlotData>(std::string(item.Id()), lookIndex,
                                                item.Intervals.at(lookIndex).EquipmentCollectionId);
    if (item.Id() == WeaponItemType) {
      data._weapon = std::move(slot);
    } else {
      data._slots.push_back(std::move(slot));
    }
  }
  return data;
}

EquipCustomizeData EquipCustomizeData::OfCollection(Shared::IUser& user,
                                                    const Shared::EquipmentCollectionDescription& collection) {
  EquipCustomizeData data;
  for (const Shared::EquipmentDescription& item : user.Metadata().Equipment) {
    if (item.Id() == WeaponItemType) continue;  // the weapon is added below

    // An item has several looks (`Intervals`), each of which belongs to another set.
    const auto look =
        std::ranges::find(item.Intervals, collection.Id(), &Shared::GradesInterval::EquipmentCollectionId);
    if (look == item.Intervals.end()) continue;  // the set doesn't have this item
    // If the looks belong to collection_0, knight and dragon, the set `knight` gives 1.
    const auto lookIndex = static_cast<int>(look - item.Intervals.begin());
    data._slots.push_back(
        std::make_unique<EquipSlotData>(std::string(item.Id()), lookIndex, look->EquipmentCollectionId));
  }
  // Sets have no weapons, so the player keeps their own.
  data._weapon = std::make_unique<EquipSlotData>(user.GetEquipment(WeaponItemType));
  return data;
}

const EquipSlotData* EquipCustomizeData::FindSlot(std::string_view itemType) const {
  // The pointer is valid until the provider replaces its list.
  const auto found = std::ranges::find(_slots, itemType, &EquipSlotData::ItemType);
  return found == _slots.end() ? nullptr : found->get();
}

const Shared::CharacterCustomizeData& SkinStyleDataProvider::StyleData() const {
  if (!_styleData) throw Framework::InvalidOperationError("The character has no style yet.");
  return *_styleData;
}

const Shared::SkinDescription* SkinStyleDataProvider::CurrentSkin() const {
  return _styleData ? _styleData->SelectedSkin.Description.Value() : nullptr;
}

const Shared::BackpackSkinDescription* SkinStyleDataProvider::CurrentBackPackSkin() const {
  return _styleData ? _styleData->SelectedBackpackSkin.Description.Value() : nullptr;
}

void SkinStyleDataProvider::SetStyle(const Shared::CharacterCustomizeData& customizeData,
                                     const Shared::ListData<Shared::PvpEquipmentData>& equipments) {
  // Destroys the old slots and their observers, so pointers to them must not be kept across this
  // call. The style is set last: if building the list throws, both old values remain.
  _equipment = Game::EquipCustomizeData::OfOpponent(equipments, _user.Metadata());
  _styleData = &customizeData;
}

void SkinStyleDataProvider::SetStyle(const Shared::EquipmentCollectionDescription& collection) {
  _equipment = Game::EquipCustomizeData::OfCollection(_user, collection);
}

void SkinStyleDataProvider::ResetStyle() {
  // Only the equipment goes back to the player's; the style set last remains.
  _equipment = Game::EquipCustomizeData::OfPlayer(_user);
}

}  // namespace Zendrik::Game
