#pragma once

#include <vector>

#include "Orvane.Local.Shared/Customization/BodyParts.h"
#include "Orvane.Local.Shared/Users/GenderType.h"
#include "Zendrik.Scripts/World/Characters/CharacterAnimationMono.h"

namespace Zendrik::Game {

class CharacterCustomizationObserverMono;
struct ContainerWeaponSettings;
class InGameMessageControllerMono;
struct WeaponHold;
struct WeaponViewDescription;

// The character of the player, or of another player, in any scene. Its weapon is only seen after the scene has called
// SetWeaponEnabled.
class UserCharacterMono : public LandingZoneObject, public ICharacterObject {
 public:
  bool IsMoving = false;
  Ref<AdditionalLightContainerMono> AdditionalLightObjectsContainer;

  Framework::Event<const Shared::SharedAwardResult&, RewardSource> RewardApplied;  // the character has got a reward
  Framework::Event<std::int64_t, std::int64_t> DamageReceived;  // the damage, and the health that is left
  Framework::Event<> Revived, Destroyed;

  // There is a body for each gender, so the result changes with the gender.
  Game::CharacterAnimationMono& CharacterAnimationMono() const;
  Engine::Object* GetBoneTransform(std::string_view bone) const {
    return CharacterAnimationMono().GetBoneTransform(bone);
  }
  ContainerWeaponSettings* CurrentWeaponSettings() const { return _weaponSettings.Get(); }

  void SetWeapon(WeaponViewDescription* weapon, AudioManager* audioManager);  // null takes the weapon away
  void RemoveWeapon(AudioManager* audioManager);
  // In the inventory (`isInventory`), the character holds the weapon differently.
  void SetWeaponEnabled(bool isEnabled, bool isInventory);
  void PreparePvp(bool isSelfCharacter) { _isSelfCharacter = isSelfCharacter; }

  // The animator of the character has a state for each index.
  void PlayAction(int index);
  void SetTarget(const ICharacterObject& target, bool skipAnimation);
  void LookTo(const Vector3& position) { LookTarget(LandingObjectTransform(), position); }
  // Between TryStartMoving and TryStopMoving, the scenarios of the board move the character.
  void TryStartMoving();
  void TryStopMoving();
  void Revive();
  void PlayHeal();
  void StopHeal();
  // Returns true while an effect shows that the character puts on something new.
  bool IsAnyAnimationPlaying() const;

  void Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) override;
  void Idle() override { TryStopMoving(); }
  void Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) override;
  void ApplyReward(const Shared::SharedAwardResult& awardResult, RewardSource source) override {
    RewardApplied.Raise(awardResult, source);
  }
  void SetActive(bool state, AudioManager*, NavigationSystem*) override { LandingObject().SetActive(state); }
  // Until the gesture has ended, IsCurrentProcess returns true.
  void PrepareWeapon() override { PlayPvpAction(1); }
  void Greet() override { PlayPvpAction(2); }
  void SetDeathAnimationSettings(DeathAnimationSettings* settings) override;
  void GetHit(const Vector3& attackerPosition, std::int64_t damage, std::int64_t currentHealth) override;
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
  void CreateWeapon(Game::CharacterAnimationMono& rig, const ContainerWeaponSettings& settings, const WeaponHold& hold);
  Ref<Engine::AnimatorController> ControllerFor(const WeaponHold& hold) const;
  void ChooseController();
  void PlayPvpAction(int index);
  void AnimationEnded();
  void OnGenderChanged();
  void OnWeaponChanged(WeaponViewDescription* weapon);
  void AnimationPartChanged(Shared::BodyPartType part, bool isAnimated);
  void ChooseFallOf(ICharacterObject& target) const;
  void ShowAttack(ICharacterObject& target, AudioManager* audioManager);
  void OnShot();
  void FreeWeaponSounds(AudioManager* audioManager);
  void PlayDeathSound(AudioManager& audioManager) const;

  Ref<CharacterCustomizationObserverMono> _customization;
  std::vector<Ref<Game::CharacterAnimationMono>> _characterAnimations;  // one for each body, in the order of GenderType
  Ref<Engine::AnimatorController> _manController, _femaleController;    // how the two move without a weapon
  Ref<InGameMessageControllerMono> _messages;                           // shows damage; null in scenes without fights
  Ref<Engine::ParticleSystem> _rootHeal, _loopHeal;
  bool _isPvp = false;

  bool _isSelfCharacter = false;
  Shared::GenderType _currentGender = Shared::GenderType::Male;
  Ref<WeaponViewDescription> _weapon;
  Ref<ContainerWeaponSettings> _weaponSettings;
  Ref<WeaponMonoContainer> _weaponInstance;
  AudioManager* _audioManager = nullptr;  // plays the sounds of the weapon
  bool _hasFired = false;                 // true after the weapon's first shot, which loads its sounds
  bool _isWeaponEnabled = false, _isInventory = false;
  bool _isProcessingPvpEvent = false;
  Framework::Subscription _genderChanged, _partChanged, _weaponChanged, _shot, _actionEnded;
};

// For scenes that only show the character, such as the inventory's.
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
