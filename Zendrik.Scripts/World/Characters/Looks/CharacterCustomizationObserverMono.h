#pragma once

#include <vector>

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomization.h"

// Where a look reaches a scene.
namespace Zendrik::Game {

class CharacterCustomizeBuilderFacade;
struct ClientData;

struct CharacterContainerMono : Engine::Component {
  std::vector<Ref<Engine::FigureRenderer>> CharacterParts;        // by BodyPartType; a model may lack the beard
  std::vector<Ref<Engine::FigureRenderer>> CharacterSecondParts;  // for the effect of a change

  using Self = CharacterContainerMono;
  static constexpr Members<&Self::CharacterParts, &Self::CharacterSecondParts> DeclareFields{};
};

// The model of one gender. What it has no renderer for is passed over.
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

// Shows the change of a part, in a scene that has such an effect.
class IChangePartEffect {
 public:
  virtual ~IChangePartEffect() = default;
  virtual bool IsReadyChangeAnimation() const = 0;
  virtual float AnimationDuration() const = 0;
  virtual void PrepareChangePart(CharacterContainerMono& container, BodyPartType part) = 0;
  virtual void AfterChangePart() = 0;
};

enum class CharacterCustomizationSubject { Self, Enemy, Inventory, Trophy };

// Shows the look of its subject, if the session has built the looks by the time that it is created. It stands after the
// components that listen to it, which thereby hear of the look that is there already.
class CharacterCustomizationObserverMono : public Engine::Component, public ICharacterCustomizationObserver {
 public:
  std::vector<Ref<CharacterCustomizationMono>> Genders;  // by GenderType
  GenderType CurrentGender = GenderType::Male;           // whose model is active
  CharacterCustomizationSubject Subject = CharacterCustomizationSubject::Self;
  bool UpdateEquipOnStartup = false;
  Ref<IChangePartEffect> ChangePartEffect;

  Framework::Event<> GenderChanged;  // also once at its start
  Framework::Event<WeaponViewDescription*> WeaponChanged;
  Framework::Event<BodyPartType, bool> PartChanged;  // only for a change with the effect

  void Init(const ClientData& clientData);
  // Null before the session has made them.
  CharacterCustomizeBuilderFacade* GetBuilderFacade(const ClientData& clientData) const;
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

  float _remainingAnimationTime = 0;
};

}  // namespace Zendrik::Game
