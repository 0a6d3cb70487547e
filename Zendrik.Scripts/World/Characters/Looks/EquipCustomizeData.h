#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Tools/Reactive/Property.h"

// What a copy of the character wears and wields.
namespace Zendrik::Game {

inline constexpr std::string_view WeaponItemType = "equipment_weapon";

// One item: the interval of grades that it stands in, and the set whose look that has.
class EquipSlotData {
 public:
  EquipSlotData(std::string itemType, int intervalIndex, std::string collectionId)
      : ItemType(std::move(itemType)), IntervalIndex(intervalIndex), CollectionId(std::move(collectionId)) {}
  // It follows the player's record while it is active.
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
  // What the player has, for as long as it lives.
  static EquipCustomizeData OfPlayer(Shared::IUser& user);
  // Throws for an unknown item or interval, an item that stands twice, and a list without a weapon.
  static EquipCustomizeData OfOpponent(const Shared::ListData<Shared::PvpEquipmentData>& equipments,
                                       const Shared::Metadata& metadata);
  // The items that a set has, with the player's own weapon.
  static EquipCustomizeData OfCollection(Shared::IUser& user, const Shared::EquipmentCollectionDescription& collection);

  // All but the weapon.
  const std::vector<std::unique_ptr<EquipSlotData>>& Slots() const { return _slots; }
  // Null without one.
  const EquipSlotData* FindSlot(std::string_view itemType) const;
  EquipSlotData& GetWeapon() const { return *_weapon; }

 private:
  std::vector<std::unique_ptr<EquipSlotData>> _slots;
  std::unique_ptr<EquipSlotData> _weapon;
};

// The style and the equipment of one copy. It begins with the player's equipment; after each change, whoever made it
// rebuilds the character.
class SkinStyleDataProvider {
 public:
  // The style outlives its use here; an opponent's is null until there is one.
  SkinStyleDataProvider(Shared::IUser& user, const Shared::CharacterCustomizeData* styleData)
      : _user(user), _styleData(styleData), _equipment(Game::EquipCustomizeData::OfPlayer(user)) {}

  bool HasStyleData() const { return _styleData != nullptr; }
  // Throws without one.
  const Shared::CharacterCustomizeData& StyleData() const;
  // Null while none is chosen.
  const Shared::SkinDescription* CurrentSkin() const;
  const Shared::BackpackSkinDescription* CurrentBackPackSkin() const;
  const Game::EquipCustomizeData& EquipCustomizeData() const { return _equipment; }

  void SetStyle(const Shared::CharacterCustomizeData& customizeData,
                const Shared::ListData<Shared::PvpEquipmentData>& equipments);
  // These two leave the style as it is.
  void SetStyle(const Shared::EquipmentCollectionDescription& collection);
  void ResetStyle();

 private:
  Shared::IUser& _user;
  const Shared::CharacterCustomizeData* _styleData;
  Game::EquipCustomizeData _equipment;
};

}  // namespace Zendrik::Game
