#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomization.h"

#include <algorithm>

#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"

namespace Zendrik::Game {

CharacterCustomization::CharacterCustomization(const CharacterCustomizeCheatsModel& cheats)
    : _cheats(cheats),
      _cheated(cheats.SetCheatsCustomizeTrigger.OnCall.Listen(
          Framework::On<&CharacterCustomization::SetCheatsCustomize>(this))) {}

template <class Operation, class... Arguments>
void CharacterCustomization::Tell(Operation operation, const Arguments&... arguments) const {
  const auto observers = _observers;  // a copy, because an observer may create or destroy others
  for (const auto& observer : observers) {
    if (observer) (observer.Get()->*operation)(arguments...);
  }
}

// Tells the new observer at once how the character looks. Only the clothes and other parts of the body are missing: the
// observer is told about them when they are next updated.
void CharacterCustomization::AddObserver(ICharacterCustomizationObserver& observer) {
  std::erase_if(_observers, [](const auto& one) { return !one; });  // those that have been destroyed
  _observers.push_back(&observer);
  observer.OnGenderChanged(_gender);
  observer.OnSkinColorChanged(_skinColor);
  observer.OnHairColorChanged(_hairColor);
  observer.ChangeHairCutState(HairEnable());
  observer.ChangeBeardState(BeardEnable());
  if (_weapon) observer.OnWeaponChanged(_weapon.Get());
}

void CharacterCustomization::RemoveObserver(ICharacterCustomizationObserver& observer) {
  std::erase_if(_observers, [&](const auto& one) { return one.Get() == &observer; });
}

void CharacterCustomization::SetGender(GenderType gender) {
  _gender = gender;
  Tell(&ICharacterCustomizationObserver::OnGenderChanged, gender);
}

void CharacterCustomization::TrySetBodyPart(GenderType gender, BodyPartType part,
                                            CharacterBodyPartResourcesAsset* asset) {
  if (!_cheats.UseCheatsCustomize) SetBodyPart(gender, part, asset);
}

// `asset` is what the character wears there, such as a jacket. Null takes it off.
void CharacterCustomization::SetBodyPart(GenderType gender, BodyPartType part, CharacterBodyPartResourcesAsset* asset) {
  Parts& parts = PartsOf(gender);
  // Forget the beard or the haircut that the new part covers. It is hidden a little later: whoever changes the clothes
  // then calls UpdateHairStyle and UpdateBeardStyle.
  if (asset && asset->DisableBeard) parts.erase(BodyPartType::Beard);
  if (asset && asset->DisableHaircut) parts.erase(BodyPartType::Haircut);
  parts[part] = asset;
  Tell(&ICharacterCustomizationObserver::OnBodyPartChanged, gender, part, asset);
}

// Makes the character wear the parts that a developer has chosen.
void CharacterCustomization::SetCheatsCustomize(const CharacterCustomizeCheatsModel::Parts& parts) {
  const std::size_t genderIndex = _gender == GenderType::Female ? 1 : 0;
  for (const auto& [part, looksByGender] : parts) {
    if (genderIndex >= looksByGender.size()) throw Framework::IndexError();
    SetBodyPart(_gender, part, looksByGender[genderIndex].Asset.Get());
  }
}

void CharacterCustomization::SetSkinColor(const Color& color) {
  _skinColor = color;
  Tell(&ICharacterCustomizationObserver::OnSkinColorChanged, color);
}

void CharacterCustomization::SetHairColor(const Color& color) {
  _hairColor = color;
  Tell(&ICharacterCustomizationObserver::OnHairColorChanged, color);
}

void CharacterCustomization::SetWeapon(WeaponViewDescription* weapon) {
  _weapon = weapon;
  Tell(&ICharacterCustomizationObserver::OnWeaponChanged, weapon);
}

// The flag DisableHaircut, for example, means that an item covers the hair.
bool CharacterCustomization::NoneHas(bool CharacterBodyPartResourcesAsset::* flag) const {
  return std::ranges::none_of(_assets[_gender == GenderType::Female],
                              [flag](const auto& worn) { return worn.second && (*worn.second).*flag; });
}

void CharacterCustomization::UpdateHairCutState() const {
  Tell(&ICharacterCustomizationObserver::ChangeHairCutState, HairEnable());
}

void CharacterCustomization::UpdateBeardState() const {
  Tell(&ICharacterCustomizationObserver::ChangeBeardState, BeardEnable());
}

}  // namespace Zendrik::Game
