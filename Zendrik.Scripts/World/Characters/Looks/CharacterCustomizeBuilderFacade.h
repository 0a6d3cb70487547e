#pragma once

#include <map>
#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Scopes/Service.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/World/Characters/CharacterViewDescriptions.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomization.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"

// Finds out what a character has to wear, loads it, and dresses the character in it. There are four characters, each
// with a builder of its own, which ClientData names:
//
//   co_await clientData.SelfCustomizationBuilder->FullRebuildCharacter();
//
// Several updates may run at the same time. Each update dresses the character in what it has loaded. When the builder
// is destroyed, its updates end.
namespace Zendrik::Game {

using Framework::Awaiter;
using Framework::CancellationToken;

// Shows the colours, the hair and the beard that the player has chosen.
class CharacterStyleBuilder : public Engine::Service {
 public:
  CharacterStyleBuilder(const SkinStyleDataProvider& provider, CharacterCustomization& customization,
                        Ref<CharacterStyleViewDescription> description)
      : _provider(provider), _customization(customization), _description(description) {}

  void UpdateSkinColor();
  void UpdateHairColor();
  Awaiter<> UpdateHairStyle();
  Awaiter<> UpdateBeardStyle();

 private:
  Awaiter<> PutOn(BodyPartType part, std::string key);
  void ReleaseUnused(const std::string& key);

  const SkinStyleDataProvider& _provider;
  CharacterCustomization& _customization;
  Ref<CharacterStyleViewDescription> _description;
  AssetManagement::AssetLoader<CharacterBodyPartResourcesAsset> _bodyPartLoader;
  std::string _hairStyleRef, _beardRef;  // the keys of the haircut and the beard that the character wears
};

// If the player has chosen a skin, the character wears this, and otherwise the equipment. The clothes that were loaded
// stay in memory until the game is loaded again.
class EquipCustomize : public Engine::Service {
 public:
  EquipCustomize(std::string_view name, const SkinStyleDataProvider& provider, CharacterCustomization& customization,
                 CharacterStyleBuilder& style, Ref<CharacterStyleViewDescription> description);

  // Puts on all items, even if the player has chosen a skin.
  Awaiter<> PutOnEquipment();
  // Updates everything, including backpack, hair and beard.
  Awaiter<> UpdateAllEquipCustomize(CancellationToken token = {});
  // Updates only the items that look different since the last update, and also hair and beard.
  Awaiter<> UpdateDirtySlotsCustomize();
  Awaiter<> UpdateBackpackCustomize(CancellationToken token = {});
  // The next update doesn't load this item again.
  void SetSlot(const EquipSlotData& slot) { _customizeSlots[slot.ItemType] = slot.IntervalIndex.Value(); }
  // The next update puts on all upgraded items again.
  void ClearSlotsInfo();

  // Returns false for the first sets of equipment, which have no backpack.
  static bool IsBackpackAvailable(std::string_view collectionId);

 private:
  // CollectionId is the set of equipment to which the item's look belongs.
  struct Item {
    std::string Type, CollectionId;
  };

  std::vector<Item> UpdateEquipSlotsInfo();
  void NoteLooksOfItems();
  Awaiter<> UpdateSkinSlotCustomize(std::string skinId);
  bool HasItemFor(BodyPartType part) const;
  Awaiter<> UpdateBodyPartsByItems(std::vector<Item> items, CancellationToken token = {});
  void UpdateBodyPart(const std::vector<BodyPartResourcesData>& looksByGender);

  const std::string_view _name;
  const SkinStyleDataProvider& _provider;
  CharacterCustomization& _customization;
  CharacterStyleBuilder& _style;
  Ref<CharacterStyleViewDescription> _description;
  std::map<std::string, int, std::less<>> _customizeSlots;  // by item, the interval whose look the character wears
};

class CharacterCustomizeBuilderFacade : public Engine::Service {
 public:
  // `name` appears in the log, and must be a literal. `styleData` is null as long as it isn't known whom the character
  // shows.
  CharacterCustomizeBuilderFacade(std::string_view name, Shared::IUser& user,
                                  const Shared::CharacterCustomizeData* styleData,
                                  Ref<CharacterStyleViewDescription> description,
                                  const CharacterCustomizeCheatsModel& cheats);

  SkinStyleDataProvider Provider;
  CharacterCustomization CharacterBodyPartBuilder;
  Game::CharacterStyleBuilder CharacterStyleBuilder;
  EquipCustomize CharacterEquipBuilder;

  // Throws an InvalidOperationError if it isn't known yet whom the character shows.
  Awaiter<> FullRebuildCharacter(CancellationToken token = {});
  Awaiter<> UpdateWeapon(std::string weaponId, CancellationToken token = {});
  bool TrySetGender();

 private:
  const std::string_view _name;
};

}  // namespace Zendrik::Game
