#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"

#include <algorithm>

#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"

namespace Zendrik::Game {

EquipSlotData::EquipSlotData(Shared::EquipmentData& equipment)
    : ItemType(equipment.Description.Id()), _equipment(&equipment) {
  OnDataChanged();
}

void EquipSlotData::Activate() {
  if (!_equipment) return;  // the values are fixed
  _observer.emplace(*_equipment, [this] { OnDataChanged(); }, Shared::DataObserverOptions::CallOnCreate);
}

void EquipSlotData::OnDataChanged() {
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

namespace {

// After some upgrades, an item gets the look of another set of equipment. The configuration lists these looks
// (`Intervals`), and `interval` is the index of the present one.
std::unique_ptr<EquipSlotData> SlotOf(const std::string& id, int interval, const Shared::Metadata& metadata) {
  const auto& intervals = metadata.Equipment.Get(id).Intervals;
  if (interval < 0 || interval >= std::ssize(intervals)) throw Framework::IndexError();
  return std::make_unique<EquipSlotData>(id, interval, intervals[interval].EquipmentCollectionId);
}

}  // namespace

EquipCustomizeData EquipCustomizeData::OfOpponent(const Shared::ListData<Shared::PvpEquipmentData>& equipments,
                                                  const Shared::Metadata& metadata) {
  EquipCustomizeData data;
  for (int i = 0; i < equipments.Count(); ++i) {
    const std::string itemType = equipments[i].Id.Value().value_or("");
    const bool isWeapon = itemType == WeaponItemType;
    if (isWeapon && data._weapon) continue;                             // only the first weapon is shown
    if (data.FindSlot(itemType)) throw Framework::DuplicateKeyError();  // the same item comes twice

    auto slot = SlotOf(itemType, equipments[i].GradeIntervalIndex.Value(), metadata);
    if (isWeapon) {
      data._weapon = std::move(slot);
    } else {
      data._slots.push_back(std::move(slot));
    }
  }
  if (!data._weapon) throw Framework::InvalidOperationError("The opponent has no weapon.");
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
    const auto lookIndex = static_cast<int>(look - item.Intervals.begin());
    data._slots.push_back(
        std::make_unique<EquipSlotData>(std::string(item.Id()), lookIndex, look->EquipmentCollectionId));
  }
  // Sets have no weapons, so the player keeps their own.
  data._weapon = std::make_unique<EquipSlotData>(user.GetEquipment(WeaponItemType));
  return data;
}

const EquipSlotData* EquipCustomizeData::FindSlot(std::string_view itemType) const {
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
  _styleData = &customizeData;
  _equipment = Game::EquipCustomizeData::OfOpponent(equipments, _user.Metadata());
}

void SkinStyleDataProvider::SetStyle(const Shared::EquipmentCollectionDescription& collection) {
  _equipment = Game::EquipCustomizeData::OfCollection(_user, collection);
}

void SkinStyleDataProvider::ResetStyle() {
  _equipment = Game::EquipCustomizeData::OfPlayer(_user);
}

}  // namespace Zendrik::Game
