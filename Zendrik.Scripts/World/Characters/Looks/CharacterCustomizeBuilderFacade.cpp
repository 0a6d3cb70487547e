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

template <class T>
const T& Chosen(const std::vector<T>& choices, std::size_t index) {
  if (index >= choices.size()) throw Framework::IndexError();
  return choices[index];
}

// Empty for hair and beard.
std::string_view ItemTypeOf(BodyPartType part) {
  for (const auto& [covered, itemType] : Shared::BodyPartMap) {
    if (covered == (part == BodyPartType::Mask ? BodyPartType::Head : part)) return itemType;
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
  _customization.UpdateHairCutState();
  if (!_customization.HairEnable()) co_return;
  const Shared::CharacterCustomizeData& style = _provider.StyleData();
  const auto& styles =
      style.GetGender() == GenderType::Male ? _description->MaleHairStyleData : _description->FemaleHairStyleData;
  co_await PutOn(BodyPartType::Haircut, Chosen(styles, style.HairStyleIndex()).StyleReference.Key, _hairStyleRef);
}

Awaiter<> CharacterStyleBuilder::UpdateBeardStyle() {
  _customization.UpdateBeardState();
  const Shared::CharacterCustomizeData& style = _provider.StyleData();
  if (style.GetGender() == GenderType::Male && _customization.BeardEnable()) {
    const StyleData& beard = Chosen(_description->BeardStyleData, style.BeardStyleIndex());
    co_await PutOn(BodyPartType::Beard, beard.StyleReference.Key, _beardRef);
  } else if (!_beardRef.empty()) {
    _bodyPartLoader.Release(std::exchange(_beardRef, {}));
  }
}

// The one before is let go only when the new one is there: the head is never bare, and no load is cut short.
Awaiter<> CharacterStyleBuilder::PutOn(BodyPartType part, std::string key, std::string& held) {
  const GenderType gender = _provider.StyleData().GetGender();
  CharacterBodyPartResourcesAsset* const asset = co_await _bodyPartLoader.LoadAssetAsync(key);
  _customization.TrySetBodyPart(gender, part, asset);
  const std::string before = std::exchange(held, key);
  if (!before.empty() && before != _hairStyleRef && before != _beardRef) _bodyPartLoader.Release(before);
}

EquipCustomize::EquipCustomize(std::string_view name, const SkinStyleDataProvider& provider,
                               CharacterCustomization& customization, CharacterStyleBuilder& style,
                               Ref<CharacterStyleViewDescription> description)
    : _name(name), _provider(provider), _customization(customization), _style(style), _description(description) {
  ClearSlotsInfo();
}

bool EquipCustomize::IsBackpackAvailable(std::string_view collectionId) {
  return collectionId != "prison_uniform_collection" && collectionId != "collection_0";
}

void EquipCustomize::ClearSlotsInfo() {
  _customizeSlots.clear();
  for (const std::string_view type : Shared::Consts::ItemTypesCustomize::CustomizeItemTypes)
    _customizeSlots.emplace(type, 0);
}

std::vector<EquipCustomize::Item> EquipCustomize::UpdateEquipSlotsInfo() {
  std::vector<Item> changed;
  for (const auto& slot : _provider.EquipCustomizeData().Slots()) {
    const auto seen = _customizeSlots.find(slot->ItemType);
    if (seen == _customizeSlots.end() || seen->second == slot->IntervalIndex.Value()) continue;
    seen->second = slot->IntervalIndex.Value();
    changed.push_back({slot->ItemType, slot->CollectionId.Value()});
  }
  return changed;
}

Awaiter<> EquipCustomize::UpdateAllEquipCustomize(CancellationToken token) {
  Engine::Logger::Log(fmt::format("Customize UpdateAllEquipCustomize {}", _name));
  ClearSlotsInfo();
  UpdateEquipSlotsInfo();
  if (const Shared::SkinDescription* skin = _provider.CurrentSkin()) {
    co_await UpdateSkinSlotCustomize(std::string(skin->Id()));
  } else {
    std::vector<Item> all;
    for (const auto& slot : _provider.EquipCustomizeData().Slots()) {
      all.push_back({slot->ItemType, slot->CollectionId.Value()});
    }
    co_await UpdateBodyPartsByItems(std::move(all));
  }
  if (!token.IsCancelled()) co_await UpdateBackpackCustomize(token);
  if (!token.IsCancelled()) co_await _style.UpdateHairStyle();
  if (!token.IsCancelled()) co_await _style.UpdateBeardStyle();
}

Awaiter<> EquipCustomize::UpdateDirtySlotsCustomize() {
  co_await UpdateBodyPartsByItems(UpdateEquipSlotsInfo());
  co_await _style.UpdateHairStyle();
  co_await _style.UpdateBeardStyle();
}

// A skin covers only what the player has an item for.
Awaiter<> EquipCustomize::UpdateSkinSlotCustomize(std::string skinId) {
  const auto skin = co_await ViewDescriptionManager::RequireViewDescription<SkinViewDescription>(skinId);
  const GenderType gender = _provider.StyleData().GetGender();
  for (const auto& asset : skin->Customize) {
    if (!asset || asset->Gender != gender) continue;
    const auto seen = _customizeSlots.find(ItemTypeOf(asset->Part));
    if (seen != _customizeSlots.end() && seen->second != 0) _customization.UpdateBodyPart(*asset);
  }
}

// All are loaded before any is put on.
Awaiter<> EquipCustomize::UpdateBodyPartsByItems(std::vector<Item> items, CancellationToken token) {
  std::vector<std::vector<BodyPartResourcesData>> looks;
  for (const Item& item : items) {
    const auto set =
        co_await ViewDescriptionManager::GetViewDescription<EquipmentCollectionViewDescription>(item.CollectionId);
    looks.push_back(set->GetView(item.Type).CustomizeAssets);
  }
  if (token.IsCancelled()) co_return;
  for (const auto& look : looks) UpdateBodyPart(look);
}

// One that was made for the other gender is worn all the same.
void EquipCustomize::UpdateBodyPart(const std::vector<BodyPartResourcesData>& byGender) {
  const GenderType gender = _provider.StyleData().GetGender();
  const auto own = static_cast<std::size_t>(gender);
  if (own >= byGender.size() || !byGender[own].Asset) return;
  _customization.TrySetBodyPart(gender, byGender[own].Asset->Part, byGender[own].Asset.Get());
}

Awaiter<> EquipCustomize::UpdateBackpackCustomize(CancellationToken token) {
  if (const Shared::BackpackSkinDescription* skin = _provider.CurrentBackPackSkin()) {
    const auto look = co_await ViewDescriptionManager::GetViewDescription<BackpackSkinViewDescription>(skin->Id());
    if (!token.IsCancelled()) UpdateBodyPart(look->CustomizeAssets);
    co_return;
  }
  const EquipSlotData* const slot = _provider.EquipCustomizeData().FindSlot(BackpackItemType);
  if (!slot) co_return;
  if (IsBackpackAvailable(slot->CollectionId.Value())) {
    std::vector<Item> backpack{{slot->ItemType, slot->CollectionId.Value()}};
    co_await UpdateBodyPartsByItems(std::move(backpack), token);
  } else {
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
  if (Provider.HasStyleData()) CharacterBodyPartBuilder.SetGender(Provider.StyleData().GetGender());
  return Provider.HasStyleData();
}

Awaiter<> CharacterCustomizeBuilderFacade::FullRebuildCharacter(CancellationToken token) {
  TrySetGender();
  CharacterStyleBuilder.UpdateSkinColor();
  co_await UpdateWeapon(Provider.EquipCustomizeData().GetWeapon().CollectionId.Value(), token);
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
