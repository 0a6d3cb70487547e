#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Tools/Reactive/Property.h"

// Tells what a character wears, and which weapon it has.
namespace Zendrik::Game {

inline constexpr std::string_view WeaponItemType = "equipment_weapon";

// After some upgrades, an item gets a new look, which belongs to the next set (collection) of equipment. IntervalIndex
// is the number of this look, from 0.
class EquipSlotData {
 public:
  EquipSlotData(std::string itemType, int intervalIndex, std::string collectionId)
      : ItemType(std::move(itemType)), IntervalIndex(intervalIndex), CollectionId(std::move(collectionId)) {}
  // Once Activate was called, the values change with the item, for example when it is upgraded.
  explicit EquipSlotData(Shared::EquipmentData& equipment);

  const std::string ItemType;
  Tools::Property<int> IntervalIndex;
  Tools::Property<std::string> CollectionId;

  void Activate();
  void Deactivate() { _observer.reset(); }

 private:
  void OnDataChanged();

  Shared::EquipmentData* _equipment = nullptr;
  std::optional<Shared::SharedDataObserver> _observer;
};

class EquipCustomizeData {
 public:
  // If the player upgrades an item later, the result changes too.
  static EquipCustomizeData OfPlayer(Shared::IUser& user);
  // The server may name items and looks that this configuration doesn't have, or leave some out. The opponent then has
  // the nearest look, or the first one.
  static EquipCustomizeData OfOpponent(const Shared::ListData<Shared::PvpEquipmentData>& equipments,
                                       const Shared::Metadata& metadata);
  // The result also has the player's own weapon.
  static EquipCustomizeData OfCollection(Shared::IUser& user, const Shared::EquipmentCollectionDescription& collection);

  const std::vector<std::unique_ptr<EquipSlotData>>& Slots() const { return _slots; }  // without the weapon
  // The weapon isn't found here.
  const EquipSlotData* FindSlot(std::string_view itemType) const;
  EquipSlotData& GetWeapon() const { return *_weapon; }

 private:
  std::vector<std::unique_ptr<EquipSlotData>> _slots;
  std::unique_ptr<EquipSlotData> _weapon;
};

// Holds what one character has to look like. In the beginning, its equipment is the player's. After a call of SetStyle
// or ResetStyle, the caller has to rebuild the character.
class SkinStyleDataProvider {
 public:
  // `styleData` is the look of whoever is shown, and null if there is nobody to show. The look must exist for as long
  // as this provider.
  SkinStyleDataProvider(Shared::IUser& user, const Shared::CharacterCustomizeData* styleData)
      : _user(user), _styleData(styleData), _equipment(Game::EquipCustomizeData::OfPlayer(user)) {}

  bool HasStyleData() const { return _styleData != nullptr; }
  // Throws an InvalidOperationError if it isn't known yet whom the character shows.
  const Shared::CharacterCustomizeData& StyleData() const;
  // CurrentSkin and CurrentBackPackSkin return null if the player has chosen no skin.
  const Shared::SkinDescription* CurrentSkin() const;
  const Shared::BackpackSkinDescription* CurrentBackPackSkin() const;
  const Game::EquipCustomizeData& EquipCustomizeData() const { return _equipment; }

  // Makes the character look like another player, who has this equipment.
  void SetStyle(const Shared::CharacterCustomizeData& customizeData,
                const Shared::ListData<Shared::PvpEquipmentData>& equipments);
  // Shows the player in the clothes of this set.
  void SetStyle(const Shared::EquipmentCollectionDescription& collection);
  void ResetStyle();

 private:
  Shared::IUser& _user;
  const Shared::CharacterCustomizeData* _styleData;
  Game::EquipCustomizeData _equipment;
};

}  // namespace Zendrik::Game
