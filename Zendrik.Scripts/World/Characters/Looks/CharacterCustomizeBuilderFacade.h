#pragma once

#include <map>
#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Scopes/Service.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/World/Characters/CharacterViewDescriptions.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomization.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"

// Builds the look of one copy of the character; ClientData names the four that there are.
//
//   co_await clientData.SelfCustomizationBuilder->FullRebuildCharacter();
//
// Updates may overlap: each puts its parts on as they are loaded. Those that still run end with their builder.
namespace Zendrik::Game {

using Framework::Awaiter;
using Framework::CancellationToken;

// Colours, hair and beard. A choice that the description lacks is an IndexError.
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
  Awaiter<> PutOn(BodyPartType part, std::string key, std::string& held);

  const SkinStyleDataProvider& _provider;
  CharacterCustomization& _customization;
  Ref<CharacterStyleViewDescription> _description;
  AssetManagement::AssetLoader<CharacterBodyPartResourcesAsset> _bodyPartLoader;
  std::string _hairStyleRef, _beardRef;
};

// Clothes: those of the skin where one is chosen, else those of the equipment. The looks that it loads stay until the
// client is loaded anew.
class EquipCustomize : public Engine::Service {
 public:
  EquipCustomize(std::string_view name, const SkinStyleDataProvider& provider, CharacterCustomization& customization,
                 CharacterStyleBuilder& style, Ref<CharacterStyleViewDescription> description);

  // With backpack, hair and beard.
  Awaiter<> UpdateAllEquipCustomize(CancellationToken token = {});
  // Only the items whose interval has changed since it last looked, and hair and beard.
  Awaiter<> UpdateDirtySlotsCustomize();
  Awaiter<> UpdateBackpackCustomize(CancellationToken token = {});
  // Takes the item as seen.
  void SetSlot(const EquipSlotData& slot) { _customizeSlots[slot.ItemType] = slot.IntervalIndex.Value(); }
  // Afterwards every item above its first interval counts as changed.
  void ClearSlotsInfo();

  static bool IsBackpackAvailable(std::string_view collectionId);

 private:
  struct Item {
    std::string Type, CollectionId;
  };

  // Gives those that have changed.
  std::vector<Item> UpdateEquipSlotsInfo();
  Awaiter<> UpdateSkinSlotCustomize(std::string skinId);
  Awaiter<> UpdateBodyPartsByItems(std::vector<Item> items, CancellationToken token = {});
  void UpdateBodyPart(const std::vector<BodyPartResourcesData>& byGender);

  const std::string_view _name;
  const SkinStyleDataProvider& _provider;
  CharacterCustomization& _customization;
  CharacterStyleBuilder& _style;
  Ref<CharacterStyleViewDescription> _description;
  std::map<std::string, int, std::less<>> _customizeSlots;  // the interval of each item, as last seen
};

class CharacterCustomizeBuilderFacade : public Engine::Service {
 public:
  // The name is a literal, for the log.
  CharacterCustomizeBuilderFacade(std::string_view name, Shared::IUser& user,
                                  const Shared::CharacterCustomizeData* styleData,
                                  Ref<CharacterStyleViewDescription> description,
                                  const CharacterCustomizeCheatsModel& cheats);

  SkinStyleDataProvider Provider;
  CharacterCustomization CharacterBodyPartBuilder;
  Game::CharacterStyleBuilder CharacterStyleBuilder;
  EquipCustomize CharacterEquipBuilder;

  // Fails without a style.
  Awaiter<> FullRebuildCharacter(CancellationToken token = {});
  // By the id of its set. No id changes nothing; nor does an unknown one, which is logged.
  Awaiter<> UpdateWeapon(std::string weaponId, CancellationToken token = {});
  // False without a style.
  bool TrySetGender();

 private:
  const std::string_view _name;
};

}  // namespace Zendrik::Game
