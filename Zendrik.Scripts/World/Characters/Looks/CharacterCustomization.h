#pragma once

#include <array>
#include <map>
#include <vector>

#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/World/Characters/BodyParts.h"

namespace Zendrik::Game {

struct WeaponViewDescription;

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

// Lets developers dress all characters in clothes of their choice.
struct CharacterCustomizeCheatsModel {
  using Parts = std::map<BodyPartType, std::vector<BodyPartResourcesData>>;  // the lists are in the order of GenderType

  bool UseCheatsCustomize = false;  // true if characters must not put on anything else
  Tools::Trigger1<Parts> SetCheatsCustomizeTrigger;

  void UpdateCharacterCustomize(Parts parts) { SetCheatsCustomizeTrigger.Call(std::move(parts)); }
};

// Knows how one character looks at the moment. It tells its observers whenever something is set, even if it was the
// same before.
class CharacterCustomization {
 public:
  explicit CharacterCustomization(const CharacterCustomizeCheatsModel& cheats);

  // Tells the observer the present look at once, except for the body parts. An observer may be destroyed without
  // calling RemoveObserver.
  void AddObserver(ICharacterCustomizationObserver& observer);
  void RemoveObserver(ICharacterCustomizationObserver& observer);

  void SetGender(GenderType gender);
  // These do nothing while a developer chooses what the character wears.
  void UpdateBodyPart(CharacterBodyPartResourcesAsset& asset) { TrySetBodyPart(asset.Gender, asset.Part, &asset); }
  void TrySetBodyPart(GenderType gender, BodyPartType part, CharacterBodyPartResourcesAsset* asset);
  // If the character is a man, forgets what they would wear as a woman.
  void ClearGenderCache() { PartsOf(_gender == GenderType::Male ? GenderType::Female : GenderType::Male).clear(); }
  void SetSkinColor(const Color& color);
  void SetHairColor(const Color& color);
  void SetWeapon(WeaponViewDescription* weapon);

  // Something that the character wears may cover the hair or the beard.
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
