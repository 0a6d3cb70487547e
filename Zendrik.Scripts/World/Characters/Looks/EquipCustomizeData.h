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

// One item that a character wears, such as the jacket. After some upgrades, an item gets a new look, which belongs to
// the next set (collection) of equipment. IntervalIndex is the number of this look, from 0.
class EquipSlotData {
 public:
  EquipSlotData(std::string itemType, int intervalIndex, std::string collectionId)
      : ItemType(std::move(itemType)), IntervalIndex(intervalIndex), CollectionId(std::move(collectionId)) {}
  // Takes the values from an item that the player has. Once Activate was called, the values change with the item, for
  // example when it is upgraded. Deactivate ends that.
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

// Holds all items that a character wears, and its weapon.
class EquipCustomizeData {
 public:
  // Returns the player's equipment. If the player upgrades an item later, the result changes, too.
  static EquipCustomizeData OfPlayer(Shared::IUser& user);
  // Returns another player's equipment, as the server has sent it. Throws if there is no such item, if an item doesn't
  // have the look that the server names, if an item comes twice, or if there is no weapon.
  static EquipCustomizeData OfOpponent(const Shared::ListData<Shared::PvpEquipmentData>& equipments,
                                       const Shared::Metadata& metadata);
  // Returns the items of a set of equipment, together with the player's own weapon.
  static EquipCustomizeData OfCollection(Shared::IUser& user, const Shared::EquipmentCollectionDescription& collection);

  // All items except the weapon.
  const std::vector<std::unique_ptr<EquipSlotData>>& Slots() const { return _slots; }
  // Returns the item of this type, or null if there is none. The weapon isn't found here: GetWeapon returns it.
  const EquipSlotData* FindSlot(std::string_view itemType) const;
  EquipSlotData& GetWeapon() const { return *_weapon; }

 private:
  std::vector<std::unique_ptr<EquipSlotData>> _slots;
  std::unique_ptr<EquipSlotData> _weapon;
};

// Holds what one character has to look like: its style (gender, colours, hair, skins) and its equipment. In the
// beginning, the equipment is the player's. After a call of SetStyle or ResetStyle, the caller has to rebuild the
// character.
class SkinStyleDataProvider {
 public:
  // `styleData` is the look of whoever is shown, and null if there is nobody to show. The look must exist for as long
  // as this provider.
  SkinStyleDataProvider(Shared::IUser& user, const Shared::CharacterCustomizeData* styleData)
      : _user(user), _styleData(styleData), _equipment(Game::EquipCustomizeData::OfPlayer(user)) {}

  bool HasStyleData() const { return _styleData != nullptr; }
  // Returns the character's gender, colours, hair and skins. Throws an InvalidOperationError if it isn't known yet whom
  // the character shows.
  const Shared::CharacterCustomizeData& StyleData() const;
  // CurrentSkin and CurrentBackPackSkin return null if the player has chosen no skin.
  const Shared::SkinDescription* CurrentSkin() const;
  const Shared::BackpackSkinDescription* CurrentBackPackSkin() const;
  const Game::EquipCustomizeData& EquipCustomizeData() const { return _equipment; }

  // Makes the character look like another player, who has this equipment.
  void SetStyle(const Shared::CharacterCustomizeData& customizeData,
                const Shared::ListData<Shared::PvpEquipmentData>& equipments);
  // Shows the player in the clothes of this set. ResetStyle shows the player's own clothes again.
  void SetStyle(const Shared::EquipmentCollectionDescription& collection);
  void ResetStyle();

 private:
  Shared::IUser& _user;
  const Shared::CharacterCustomizeData* _styleData;
  Game::EquipCustomizeData _equipment;
};

}  // namespace Zendrik::Game
