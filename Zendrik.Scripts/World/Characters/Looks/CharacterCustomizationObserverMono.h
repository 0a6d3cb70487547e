#pragma once

#include <vector>

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomization.h"

// The components that show the look of a character in a scene.
namespace Zendrik::Game {

class CharacterCustomizeBuilderFacade;
struct ClientData;

struct CharacterContainerMono : Engine::Component {
  std::vector<Ref<Engine::FigureRenderer>> CharacterParts;  // in the order of BodyPartType; the beard may be missing
  std::vector<Ref<Engine::FigureRenderer>> CharacterSecondParts;  // draw the old part while a new one appears

  using Self = CharacterContainerMono;
  static constexpr Members<&Self::CharacterParts, &Self::CharacterSecondParts> DeclareFields{};
};

// Shows the body of a character of one gender.
class CharacterCustomizationMono : public Engine::Component {
 public:
  Ref<CharacterContainerMono> CharacterContainer;

  void BodyPartChanged(BodyPartType part, const CharacterBodyPartResourcesAsset* asset) const;
  void ChangeHairCutState(bool isEnabled) const { Enable(BodyPartType::Haircut, isEnabled); }
  void ChangeBeardState(bool isEnabled) const { Enable(BodyPartType::Beard, isEnabled); }
  void HairColorChanged(const Color& color) const;
  void SkinColorChanged(const Color& color) const;

  static constexpr Members<&CharacterCustomizationMono::CharacterContainer> DeclareFields{};

 private:
  Engine::FigureRenderer* Find(BodyPartType part) const;
  void Enable(BodyPartType part, bool isEnabled) const;
  void Paint(std::initializer_list<BodyPartType> parts, int property, const Color& color) const;
};

// The effect with which a character puts on something new. Only some scenes have it.
class IChangePartEffect {
 public:
  virtual ~IChangePartEffect() = default;
  // Returns false if the part shall change without the effect.
  virtual bool IsReadyChangeAnimation() const = 0;
  virtual float AnimationDuration() const = 0;
  virtual void PrepareChangePart(CharacterContainerMono& container, BodyPartType part) = 0;
  virtual void AfterChangePart() = 0;
};

// Inventory and Trophy are the player on the screens of the inventory and of the power goals, where the character can
// also put on clothes that the player only looks at.
enum class CharacterCustomizationSubject { Self, Enemy, Inventory, Trophy };

// Must be created after the player has been loaded, otherwise it does nothing.
//
// Other components on the same object that listen to its events have to come before it, because the first events are
// raised as soon as it is created.
class CharacterCustomizationObserverMono : public Engine::Component, public ICharacterCustomizationObserver {
 public:
  std::vector<Ref<CharacterCustomizationMono>> Genders;  // the bodies, in the order of GenderType
  GenderType CurrentGender = GenderType::Male;           // the gender whose body is shown
  CharacterCustomizationSubject Subject = CharacterCustomizationSubject::Self;
  bool UpdateEquipOnStartup = false;        // true if the clothes have to be loaded as soon as the character is created
  Ref<IChangePartEffect> ChangePartEffect;  // null if the scene has no effect

  Framework::Event<> GenderChanged;  // is also raised once at the start
  Framework::Event<WeaponViewDescription*> WeaponChanged;
  Framework::Event<BodyPartType, bool> PartChanged;  // is only raised if the effect shows the change

  void Init(const ClientData& clientData);
  // Returns null before the player has been loaded.
  CharacterCustomizeBuilderFacade* GetBuilderFacade(const ClientData& clientData) const;
  // Returns true while the effect shows that the character puts on something new.
  bool IsAnimationPlaying() const { return _remainingAnimationTime > 0; }

  void OnGenderChanged(GenderType gender) override;
  void OnBodyPartChanged(GenderType gender, BodyPartType part, CharacterBodyPartResourcesAsset* asset) override;
  void OnSkinColorChanged(const Color& color) override { Model(CurrentGender).SkinColorChanged(color); }
  void OnHairColorChanged(const Color& color) override { Model(CurrentGender).HairColorChanged(color); }
  void OnWeaponChanged(WeaponViewDescription* weapon) override { WeaponChanged.Raise(weapon); }
  void ChangeHairCutState(bool isEnabled) override { Model(CurrentGender).ChangeHairCutState(isEnabled); }
  void ChangeBeardState(bool isEnabled) override { Model(CurrentGender).ChangeBeardState(isEnabled); }

  void OnCreated() override;
  void OnStarted() override { GenderChanged.Raise(); }
  void Update() override;
  using Self = CharacterCustomizationObserverMono;
  static constexpr Members<&Self::Genders, &Self::CurrentGender, &Self::Subject, &Self::UpdateEquipOnStartup>
      DeclareFields{};

 private:
  CharacterCustomizationMono& Model(GenderType gender) const;
  void ChangeWithEffect(const CharacterCustomizationMono& body, BodyPartType part,
                        const CharacterBodyPartResourcesAsset* asset);

  float _remainingAnimationTime = 0;  // the seconds until the effect has ended
};

}  // namespace Zendrik::Game
