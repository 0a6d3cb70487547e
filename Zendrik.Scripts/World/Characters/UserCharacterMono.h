#pragma once

#include <vector>

#include "Orvane.Local.Shared/Customization/BodyParts.h"
#include "Orvane.Local.Shared/Users/GenderType.h"
#include "Zendrik.Scripts/World/Characters/CharacterAnimationMono.h"

namespace Zendrik::Game {

class CharacterCustomizationObserverMono;
struct ContainerWeaponSettings;
class InGameMessageControllerMono;
struct WeaponViewDescription;

// The player's character, or another player's, in any scene; the template "UserCharacter". It follows its look by
// itself. The weapon shows once the scene has called SetWeaponEnabled.
class UserCharacterMono : public LandingZoneObject, public ICharacterObject {
 public:
  bool IsMoving = false;
  Ref<AdditionalLightContainerMono> AdditionalLightObjectsContainer;

  Framework::Event<const Shared::SharedAwardResult&, RewardSource> RewardApplied;
  Framework::Event<std::int64_t, std::int64_t> DamageReceived;  // the damage, and the health that is left
  Framework::Event<> Revived, Destroyed;

  // The rig of the present gender.
  Game::CharacterAnimationMono& CharacterAnimationMono() const;
  Engine::Object* GetBoneTransform(std::string_view bone) const {
    return CharacterAnimationMono().GetBoneTransform(bone);
  }
  ContainerWeaponSettings* CurrentWeaponSettings() const { return _weaponSettings.Get(); }

  // Null takes the weapon away.
  void SetWeapon(WeaponViewDescription* weapon, AudioManager* audioManager);
  void RemoveWeapon(AudioManager* audioManager);
  void SetWeaponEnabled(bool isEnabled, bool isInventory);
  void PreparePvp(bool isSelfCharacter) { _isSelfCharacter = isSelfCharacter; }

  void PlayAction(int index);
  void SetTarget(const ICharacterObject& target, bool skipAnimation);
  void LookTo(const Vector3& position) { LookTarget(LandingObjectTransform(), position); }
  // The walk itself is the steps' business.
  void TryStartMoving();
  void TryStopMoving();
  void Revive();
  void PlayHeal();
  void StopHeal();
  // A piece of its look is being changed.
  bool IsAnyAnimationPlaying() const;

  void Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) override;
  void Idle() override { TryStopMoving(); }
  void Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) override;
  void ApplyReward(const Shared::SharedAwardResult& awardResult, RewardSource source) override {
    RewardApplied.Raise(awardResult, source);
  }
  void SetActive(bool state, AudioManager*, NavigationSystem*) override { LandingObject().SetActive(state); }
  // These two are a process, which lasts until the animator leaves the action's state.
  void PrepareWeapon() override { PlayPvpAction(1); }
  void Greet() override { PlayPvpAction(2); }
  void SetDeathAnimationSettings(DeathAnimationSettings* settings) override;
  void GetHit(const Vector3& ownerPos, std::int64_t damage, std::int64_t currentHealth) override;
  void SpawnDamageNumbers(const Vector3& target, std::int64_t damageValue) override;
  void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
             Engine::Camera* camera) override;
  bool IsCurrentProcess() const override { return _isProcessingPvpEvent; }
  void SpeedUp() override {}

  void OnCreated() override;
  void OnDestroyed() override;
  static void DeclareFields(Framework::Fields<UserCharacterMono> fields);

 private:
  Game::CharacterAnimationMono* FindRig() const;
  void ChooseController();
  void PlayPvpAction(int index);
  void AnimationEnded();
  void OnGenderChanged();
  void OnWeaponChanged(WeaponViewDescription* weapon);
  void AnimationPartChanged(Shared::BodyPartType part, bool isAnimated);
  void OnShot();
  void FreeWeaponSounds(AudioManager* audioManager);

  Ref<CharacterCustomizationObserverMono> _customization;
  std::vector<Ref<Game::CharacterAnimationMono>> _characterAnimations;  // by gender
  Ref<Engine::AnimatorController> _manController, _femaleController;    // while no weapon is shown
  Ref<InGameMessageControllerMono> _messages;                           // may be absent
  Ref<Engine::ParticleSystem> _rootHeal, _loopHeal;
  bool _isPvp = false;

  bool _isSelfCharacter = false;
  Shared::GenderType _currentGender = Shared::GenderType::Male;
  Ref<WeaponViewDescription> _weapon;
  Ref<ContainerWeaponSettings> _weaponSettings;
  Ref<WeaponMonoContainer> _weaponInstance;
  AudioManager* _audioManager = nullptr;  // of the weapon
  bool _hasFired = false;
  bool _isWeaponEnabled = false, _isInventory = false;
  bool _isProcessingPvpEvent = false;
  Framework::Subscription _genderChanged, _partChanged, _weaponChanged, _shot, _actionEnded;
};

// For scenes that show the character off.
struct PlayerCharacterCustomizationMono : Engine::Component {
  Ref<Engine::Object> PlayerCharacterTransform;
  Ref<Game::UserCharacterMono> UserCharacterMono;

  void SetWeaponEnabled(bool isEnabled, bool isInventory) const {
    if (UserCharacterMono) UserCharacterMono->SetWeaponEnabled(isEnabled, isInventory);
  }

  using Self = PlayerCharacterCustomizationMono;
  static constexpr Members<&Self::PlayerCharacterTransform, &Self::UserCharacterMono> DeclareFields{};
};

}  // namespace Zendrik::Game
