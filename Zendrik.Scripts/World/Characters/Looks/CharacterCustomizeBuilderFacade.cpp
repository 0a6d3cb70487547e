#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"

namespace Zendrik::Game {
namespace {

constexpr std::string_view BackpackItemType = "equipment_backpack";
constexpr std::string_view FirstCollection = "collection_0";

template <class T>
const T& Chosen(const std::vector<T>& choices, std::size_t index) {
  if (index >= choices.size()) throw Framework::IndexError();
  return choices[index];
}

// For the back, this is "equipment_backpack". Hair and beard have none.
std::string_view ItemTypeOf(BodyPartType part) {
  if (part == BodyPartType::Mask) part = BodyPartType::Head;  // a mask belongs to what is worn on the head
  for (const auto& [bodyPart, itemType] : Shared::BodyPartMap) {
    if (bodyPart == part) return itemType;
  }
  return {};
}

}  // namespace

void CharacterStyleBuilder::UpdateSkinColor() {
  _customization.SetSkinColor(Chosen(_description->SkinColors, _provider.StyleData().SkinColorIndex.Value()));
}

void CharacterStyleBuilder::UpdateHairColor() {
  _customization.SetHairColor(Chosen(_description->HaircutColors, _provider.StyleData().HairColorIndex.Value()));
}

Awaiter<> CharacterStyleBuilder::UpdateHairStyle() {
  _customization.UpdateHairCutState();  // hides the present hair if a hat, for example, covers it
  if (!_customization.HairEnable()) co_return;
  const Shared::CharacterCustomizeData& style = _provider.StyleData();
  const auto& styles =
      style.GetGender() == GenderType::Male ? _description->MaleHairStyleData : _description->FemaleHairStyleData;
  co_await PutOn(BodyPartType::Haircut, Chosen(styles, style.HairStyleIndex()).StyleReference.Key);
}

Awaiter<> CharacterStyleBuilder::UpdateBeardStyle() {
  _customization.UpdateBeardState();  // hides the present beard if a mask, for example, covers it
  const Shared::CharacterCustomizeData& style = _provider.StyleData();
  const bool canShowBeard = style.GetGender() == GenderType::Male && _customization.BeardEnable();
  if (canShowBeard) {
    const StyleData& beard = Chosen(_description->BeardStyleData, style.BeardStyleIndex());
    co_await PutOn(BodyPartType::Beard, beard.StyleReference.Key);
  } else if (!_beardRef.empty()) {
    _bodyPartLoader.Release(std::exchange(_beardRef, {}));  // the last beard isn't needed any more
  }
}

Awaiter<> CharacterStyleBuilder::PutOn(BodyPartType part, std::string key) {
  const GenderType gender = _provider.StyleData().GetGender();
  CharacterBodyPartResourcesAsset* const loaded = co_await _bodyPartLoader.LoadAssetAsync(key);
  _customization.TrySetBodyPart(gender, part, loaded);

  std::string& shownKey = part == BodyPartType::Beard ? _beardRef : _hairStyleRef;
  const std::string previousKey = std::exchange(shownKey, key);
  ReleaseUnused(previousKey);
}

void CharacterStyleBuilder::ReleaseUnused(const std::string& key) {
  const bool isWorn = key == _hairStyleRef || key == _beardRef;
  if (!key.empty() && !isWorn) _bodyPartLoader.Release(key);
}

EquipCustomize::EquipCustomize(std::string_view name, const SkinStyleDataProvider& provider,
                               CharacterCustomization& customization, CharacterStyleBuilder& style,
                               Ref<CharacterStyleViewDescription> description)
    : _name(name), _provider(provider), _customization(customization), _style(style), _description(description) {
  ClearSlotsInfo();
}

bool EquipCustomize::IsBackpackAvailable(std::string_view collectionId) {
  return collectionId != "prison_uniform_collection" && collectionId != FirstCollection;
}

void EquipCustomize::ClearSlotsInfo() {
  _customizeSlots.clear();
  for (const std::string_view type : Shared::Consts::ItemTypesCustomize::CustomizeItemTypes)
    _customizeSlots.emplace(type, 0);
}

// An item gets a new look after some upgrades, and IntervalIndex is the number of this look. _customizeSlots holds the
// number of the look that is shown.
std::vector<EquipCustomize::Item> EquipCustomize::UpdateEquipSlotsInfo() {
  std::vector<Item> changed;
  for (const auto& slot : _provider.EquipCustomizeData().Slots()) {
    const auto shown = _customizeSlots.find(slot->ItemType);
    if (shown == _customizeSlots.end()) continue;  // one can't see this item on the character

    int& shownLook = shown->second;
    const int look = slot->IntervalIndex.Value();
    if (look == shownLook) continue;
    shownLook = look;  // the caller will show it
    changed.push_back({slot->ItemType, slot->CollectionId.Value()});
  }
  return changed;
}

// A skin is a whole costume. Hair and beard come last, because a hat may cover them.
Awaiter<> EquipCustomize::UpdateAllEquipCustomize(CancellationToken token) {
  Engine::Logger::Log(fmt::format("Customize UpdateAllEquipCustomize {}", _name));
  NoteLooksOfItems();  // so that later updates only change the items that look different from now

  if (const Shared::SkinDescription* skin = _provider.CurrentSkin()) {
    co_await UpdateSkinSlotCustomize(std::string(skin->Id()));
  } else {
    co_await PutOnEquipment();
  }

  if (!token.IsCancelled()) co_await UpdateBackpackCustomize(token);
  if (!token.IsCancelled()) co_await _style.UpdateHairStyle();
  if (!token.IsCancelled()) co_await _style.UpdateBeardStyle();
}

void EquipCustomize::NoteLooksOfItems() {
  ClearSlotsInfo();
  UpdateEquipSlotsInfo();
}

Awaiter<> EquipCustomize::PutOnEquipment() {
  std::vector<Item> all;
  for (const auto& slot : _provider.EquipCustomizeData().Slots()) {
    all.push_back({slot->ItemType, slot->CollectionId.Value()});
  }
  return UpdateBodyPartsByItems(std::move(all));
}

// Hair and beard are updated too, because a new item may cover them.
Awaiter<> EquipCustomize::UpdateDirtySlotsCustomize() {
  co_await UpdateBodyPartsByItems(UpdateEquipSlotsInfo());
  co_await _style.UpdateHairStyle();
  co_await _style.UpdateBeardStyle();
}

// A skin is a whole costume, but it only covers items that the player has already.
Awaiter<> EquipCustomize::UpdateSkinSlotCustomize(std::string skinId) {
  const auto skin = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<SkinViewDescription>(skinId);
  const GenderType gender = _provider.StyleData().GetGender();
  for (const auto& asset : skin->Customize) {
    if (!asset || asset->Gender != gender) continue;
    if (HasItemFor(asset->Part)) _customization.UpdateBodyPart(*asset);
  }
}

// In _customizeSlots, items that the player doesn't have yet have the number 0.
bool EquipCustomize::HasItemFor(BodyPartType part) const {
  const auto item = _customizeSlots.find(ItemTypeOf(part));
  return item != _customizeSlots.end() && item->second != 0;
}

// All items are loaded before the first one is put on, so that they change together.
Awaiter<> EquipCustomize::UpdateBodyPartsByItems(std::vector<Item> items, CancellationToken token) {
  using Set = EquipmentCollectionViewDescription;
  std::vector<std::vector<BodyPartResourcesData>> looks;
  for (const Item& item : items) {
    auto set = co_await ViewDescriptionManager::GetViewDescription<Set>(item.CollectionId);
    // The face and the limbs belong to the clothes. So clothes that have no look are replaced by the first ones.
    if (!set) set = co_await ViewDescriptionManager::GetViewDescription<Set>(FirstCollection);
    looks.push_back(set->GetView(item.Type).CustomizeAssets);
  }
  if (token.IsCancelled()) co_return;
  for (const auto& look : looks) UpdateBodyPart(look);
}

void EquipCustomize::UpdateBodyPart(const std::vector<BodyPartResourcesData>& looksByGender) {
  const GenderType gender = _provider.StyleData().GetGender();
  const auto genderIndex = static_cast<std::size_t>(gender);
  if (genderIndex >= looksByGender.size()) return;

  const Ref<CharacterBodyPartResourcesAsset>& look = looksByGender[genderIndex].Asset;
  if (look) _customization.TrySetBodyPart(gender, look->Part, look.Get());
}

// A backpack skin that the player has chosen replaces the backpack from the equipment.
Awaiter<> EquipCustomize::UpdateBackpackCustomize(CancellationToken token) {
  if (const Shared::BackpackSkinDescription* skin = _provider.CurrentBackPackSkin()) {
    const auto look = co_await ViewDescriptionManager::GetViewDescription<BackpackSkinViewDescription>(skin->Id());
    if (look && !token.IsCancelled()) UpdateBodyPart(look->CustomizeAssets);
    co_return;
  }

  const EquipSlotData* const slot = _provider.EquipCustomizeData().FindSlot(BackpackItemType);
  if (!slot) co_return;
  if (IsBackpackAvailable(slot->CollectionId.Value())) {
    std::vector<Item> backpack{{slot->ItemType, slot->CollectionId.Value()}};
    co_await UpdateBodyPartsByItems(std::move(backpack), token);
  } else {
    // The player has no backpack yet, so nothing is shown on the back.
    const GenderType gender = _provider.StyleData().GetGender();
    _customization.TrySetBodyPart(gender, BodyPartType::Backpack, _description->EmptyPartAsset(gender));
  }
}

CharacterCustomizeBuilderFacade::CharacterCustomizeBuilderFacade(std::string_view name, Shared::IUser& user,
                                                                 const Shared::CharacterCustomizeData* styleData,
                                                                 Ref<CharacterStyleViewDescription> description,
                                                                 const CharacterCustomizeCheatsModel& cheats)
    : Provider(user, styleData),
      CharacterBodyPartBuilder(cheats),
      CharacterStyleBuilder(Provider, CharacterBodyPartBuilder, description),
      CharacterEquipBuilder(name, Provider, CharacterBodyPartBuilder, CharacterStyleBuilder, description),
      _name(name) {}

bool CharacterCustomizeBuilderFacade::TrySetGender() {
  if (!Provider.HasStyleData()) return false;
  CharacterBodyPartBuilder.SetGender(Provider.StyleData().GetGender());
  return true;
}

// The gender comes first, because it decides which body, the man's or the woman's, is shown and gets the weapon.
Awaiter<> CharacterCustomizeBuilderFacade::FullRebuildCharacter(CancellationToken token) {
  TrySetGender();
  CharacterStyleBuilder.UpdateSkinColor();
  co_await UpdateWeapon(Provider.EquipCustomizeData().GetWeapon().CollectionId.Value(), token);
  // A skin only covers items that the player has already. Without the others, the character would have no body there.
  if (Provider.CurrentSkin()) co_await CharacterEquipBuilder.PutOnEquipment();
  co_await CharacterEquipBuilder.UpdateAllEquipCustomize(token);
  CharacterStyleBuilder.UpdateHairColor();
}

Awaiter<> CharacterCustomizeBuilderFacade::UpdateWeapon(std::string weaponId, CancellationToken token) {
  if (weaponId.empty()) co_return;
  Engine::Logger::Log("Customize Update Weapon " + weaponId);
  const auto weapon = co_await ViewDescriptionManager::GetViewDescription<WeaponViewDescription>(weaponId);
  if (token.IsCancelled()) co_return;
  if (weapon) {
    CharacterBodyPartBuilder.SetWeapon(weapon.Get());
  } else {
    Engine::Logger::LogError(fmt::format("not found weapon view description with id {} {}", weaponId, _name));
  }
}

}  // namespace Zendrik::Game
