#pragma once

#include <array>
#include <map>
#include <vector>

#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/World/Characters/BodyParts.h"

namespace Zendrik::Game {

struct WeaponViewDescription;

// A component that shows a look.
class ICharacterCustomizationObserver {
 public:
  virtual ~ICharacterCustomizationObserver() = default;
  virtual void OnGenderChanged(GenderType gender) = 0;
  virtual void OnBodyPartChanged(GenderType gender, BodyPartType part, CharacterBodyPartResourcesAsset* asset) = 0;
  virtual void OnSkinColorChanged(const Color& color) = 0;
  virtual void OnHairColorChanged(const Color& color) = 0;
  virtual void OnWeaponChanged(WeaponViewDescription* weapon) = 0;
  virtual void ChangeHairCutState(bool isEnabled) = 0;
  virtual void ChangeBeardState(bool isEnabled) = 0;
};

// For developers: forces parts on every character.
struct CharacterCustomizeCheatsModel {
  using Parts = std::map<BodyPartType, std::vector<BodyPartResourcesData>>;  // each list by gender

  bool UseCheatsCustomize = false;  // then no other part is put on
  Tools::Trigger1<Parts> SetCheatsCustomizeTrigger;

  void UpdateCharacterCustomize(Parts parts) { SetCheatsCustomizeTrigger.Call(std::move(parts)); }
};

// The look of one copy of the character as it stands. Its observers hear of all that is set, changed or not.
class CharacterCustomization {
 public:
  explicit CharacterCustomization(const CharacterCustomizeCheatsModel& cheats);

  // A new one is told all but the body parts. One that is destroyed need not leave.
  void AddObserver(ICharacterCustomizationObserver& observer);
  void RemoveObserver(ICharacterCustomizationObserver& observer);

  void SetGender(GenderType gender);
  void UpdateBodyPart(CharacterBodyPartResourcesAsset& asset) { TrySetBodyPart(asset.Gender, asset.Part, &asset); }
  void TrySetBodyPart(GenderType gender, BodyPartType part, CharacterBodyPartResourcesAsset* asset);
  // Forgets the parts of the other gender.
  void ClearGenderCache() { PartsOf(_gender == GenderType::Male ? GenderType::Female : GenderType::Male).clear(); }
  void SetSkinColor(const Color& color);
  void SetHairColor(const Color& color);
  void SetWeapon(WeaponViewDescription* weapon);

  // Nothing that is worn hides it.
  bool HairEnable() const { return NoneHas(&CharacterBodyPartResourcesAsset::DisableHaircut); }
  bool BeardEnable() const { return NoneHas(&CharacterBodyPartResourcesAsset::DisableBeard); }
  void UpdateHairCutState() const;
  void UpdateBeardState() const;

 private:
  using Parts = std::map<BodyPartType, Ref<CharacterBodyPartResourcesAsset>>;

  Parts& PartsOf(GenderType gender) { return _assets[gender == GenderType::Female]; }
  bool NoneHas(bool CharacterBodyPartResourcesAsset::* flag) const;
  void SetBodyPart(GenderType gender, BodyPartType part, CharacterBodyPartResourcesAsset* asset);
  void SetCheatsCustomize(const CharacterCustomizeCheatsModel::Parts& parts);
  template <class Operation, class... Arguments>
  void Tell(Operation operation, const Arguments&... arguments) const;

  const CharacterCustomizeCheatsModel& _cheats;
  GenderType _gender = GenderType::Male;
  std::array<Parts, 2> _assets;
  Color _skinColor{0, 0, 0, 0}, _hairColor{0, 0, 0, 0};
  Ref<WeaponViewDescription> _weapon;
  std::vector<Ref<ICharacterCustomizationObserver>> _observers;
  Framework::Subscription _cheated;
};

}  // namespace Zendrik::Game
