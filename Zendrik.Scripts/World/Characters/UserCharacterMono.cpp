#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/World/Characters/AimIKMono.h"
#include "Zendrik.Scripts/World/Characters/CharacterLandingEffects.h"
#include "Zendrik.Scripts/World/Characters/InGameMessages.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizationObserverMono.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponMonoContainer.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatorParameters.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UserCharacterMono, PlayerCharacterCustomizationMono, CharacterLandingEffects> classes;

void Mount(Engine::Object& thing, Engine::Object& anchor, const CustomTransform& offset) {
  thing.SetParent(&anchor);
  thing.SetLocalPosition(offset.Position);
  thing.SetLocalRotation(Engine::Rotation::FromEuler(offset.Rotation));
}

}  // namespace

void UserCharacterMono::DeclareFields(Framework::Fields<UserCharacterMono> fields) {
  using Self = UserCharacterMono;
  LandingZoneObject::DeclareFields(fields);
  fields("Customization", &Self::_customization);
  fields("CharacterAnimations", &Self::_characterAnimations);
  fields("ManCustomizationAnimationController", &Self::_manController);
  fields("FemaleCustomizationAnimationController", &Self::_femaleController);
  fields("Messages", &Self::_messages);
  fields("AdditionalLightObjectsContainer", &Self::AdditionalLightObjectsContainer);
  fields("RootHealParticleSystem", &Self::_rootHeal);
  fields("LoopHealParticleSystem", &Self::_loopHeal);
  fields("IsPvp", &Self::_isPvp);
}

void UserCharacterMono::OnCreated() {
  using Framework::On;
  _currentGender = _customization->CurrentGender;
  _genderChanged = _customization->GenderChanged.Listen(On<&UserCharacterMono::OnGenderChanged>(this));
  _partChanged = _customization->PartChanged.Listen(On<&UserCharacterMono::AnimationPartChanged>(this));
  _weaponChanged = _customization->WeaponChanged.Listen(On<&UserCharacterMono::OnWeaponChanged>(this));
  if (_messages) _messages->Init(_isPvp);
}

void UserCharacterMono::OnDestroyed() {
  for (auto* subscription : {&_genderChanged, &_partChanged, &_weaponChanged, &_shot, &_actionEnded})
    *subscription = {};
  FreeWeaponSounds(GameManager::AudioManager);
  Destroyed.Raise();
}

CharacterAnimationMono* UserCharacterMono::FindRig() const {
  const auto index = static_cast<std::size_t>(_currentGender);
  return index < _characterAnimations.size() ? _characterAnimations[index].Get() : nullptr;
}

CharacterAnimationMono& UserCharacterMono::CharacterAnimationMono() const {
  Game::CharacterAnimationMono* const rig = FindRig();
  if (!rig) throw Framework::IndexError();
  return *rig;
}

bool UserCharacterMono::IsAnyAnimationPlaying() const {
  return _customization->IsAnimationPlaying();
}

void UserCharacterMono::OnGenderChanged() {
  _currentGender = _customization->CurrentGender;
  if (!_isWeaponEnabled) ChooseController();
}

void UserCharacterMono::AnimationPartChanged(Shared::BodyPartType part, bool isAnimated) {
  if (isAnimated) PlayAction(part == Shared::BodyPartType::Backpack ? 0 : 1);
}

void UserCharacterMono::OnWeaponChanged(WeaponViewDescription* weapon) {
  SetWeapon(weapon, GameManager::AudioManager);
}

void UserCharacterMono::SetWeapon(WeaponViewDescription* weapon, AudioManager* audioManager) {
  if (!weapon) return RemoveWeapon(audioManager);
  Game::CharacterAnimationMono* const rig = FindRig();
  if (!rig) return;
  ContainerWeaponSettings& settings = *weapon->ContainerWeaponSettings;
  RemoveWeapon(audioManager);
  if (!settings.Weapon) {
    return Engine::Logger::LogError("in container weapon settings " + settings.Name() +
                                    " null weapon. need assign that");
  }

  const WeaponHold& hold = settings.Hold(_currentGender);
  AimIKMono& aim = *rig->AimIk;
  Engine::Object& hand = settings.IsLeftHandSpawn ? *aim.WeaponLeft : *aim.WeaponRight;
  Engine::Object& made = hand.AddChild(settings.Weapon->Owner().Clone());
  Mount(made, hand, hold.OffsetWeapon);
  rig->Weapon = _weaponInstance = made.Find<WeaponMonoContainer>();
  if (const auto& equipment = _weaponInstance->AdditionalEquipment) {
    Mount(*equipment, *aim.AdditionalEquipment, hold.OffsetAdditionalEquipment);
  }
  if (const auto& grip = _weaponInstance->ParentLeftHand) Mount(*grip, *grip->Parent(), hold.OffsetLeftHand);
  _shot = _weaponInstance->OnSpawnProjectileEvent.Listen(Framework::On<&UserCharacterMono::OnShot>(this));

  _weapon = weapon;
  _weaponSettings = settings;
  _audioManager = audioManager;
  SetWeaponEnabled(_isWeaponEnabled, _isInventory);
  aim.Init(LandingObjectTransform(), *rig->Animator, hold.OffsetArmIKLanding, settings.IsLeftHandSpawn);
}

void UserCharacterMono::RemoveWeapon(AudioManager* audioManager) {
  if (!_weaponInstance) return;
  FreeWeaponSounds(audioManager);
  _shot = {};
  _weaponInstance->Owner().SetActive(false);
  Engine::Destroy(std::exchange(_weaponInstance, {})->Owner());
}

void UserCharacterMono::FreeWeaponSounds(AudioManager* audioManager) {
  if (std::exchange(_hasFired, false) && audioManager && _weapon) audioManager->Free(_weapon->AudioDescription.Get());
}

void UserCharacterMono::OnShot() {
  if (!_audioManager || !_weapon || !_weapon->AudioDescription) return;
  // Its sounds stay loaded from the first shot until the weapon is taken away.
  if (!std::exchange(_hasFired, true)) Framework::Forget(_audioManager->Preload(_weapon->AudioDescription.Get()));
  _audioManager->Play(AudioGroupType::Weapons, _weapon->AudioDescription->Description.ShootSound);
}

void UserCharacterMono::SetWeaponEnabled(bool isEnabled, bool isInventory) {
  _isWeaponEnabled = isEnabled;
  _isInventory = isInventory;
  if (_weaponInstance) {
    _weaponInstance->Owner().SetActive(isEnabled);
    if (_weaponInstance->AdditionalEquipment) _weaponInstance->AdditionalEquipment->SetActive(isEnabled);
  }
  ChooseController();
}

void UserCharacterMono::ChooseController() {
  Game::CharacterAnimationMono* const rig = FindRig();
  if (!rig || (_isWeaponEnabled && !_weaponSettings)) return;
  Ref<Engine::AnimatorController> chosen = _currentGender == GenderType::Male ? _manController : _femaleController;
  if (_isWeaponEnabled) {
    const WeaponHold& hold = _weaponSettings->Hold(_currentGender);
    chosen = _isInventory       ? hold.CustomizationAnimator
             : !_isPvp          ? hold.AnimatorController
             : _isSelfCharacter ? hold.PvpStandPlayerAnimator
                                : hold.PvpStandOtherAnimator;
  }
  if (chosen != rig->Animator->Controller()) rig->Animator->SetController(chosen.Get());
}

void UserCharacterMono::PlayAction(int index) {
  Engine::Animator& animator = *CharacterAnimationMono().Animator;
  animator.SetBool("IsInventory", _isInventory);
  animator.SetInteger(AnimatorParameters::ActionIndex, index);
  animator.SetTrigger(AnimatorParameters::ActionTrigger);
}

void UserCharacterMono::PlayPvpAction(int index) {
  _isProcessingPvpEvent = true;
  _actionEnded = {};
  _actionEnded = CharacterAnimationMono().CharacterAnimatedEvents->AnimationStateEnded.Listen(
      Framework::On<&UserCharacterMono::AnimationEnded>(this));
  PlayAction(index);
}

void UserCharacterMono::AnimationEnded() {
  _actionEnded = {};
  _isProcessingPvpEvent = false;
}

void UserCharacterMono::SetTarget(const ICharacterObject& target, bool skipAnimation) {
  if (!skipAnimation) CharacterAnimationMono().SetTarget(target);
  Engine::Logger::Log("SetTarget : " + target.LandingObjectTransform().Name());
}

void UserCharacterMono::TryStartMoving() {
  CharacterAnimationMono().DisableAnimationOptions();
  IsMoving = true;
}

void UserCharacterMono::TryStopMoving() {
  CharacterAnimationMono().DisableAnimationOptions();
  CharacterAnimationMono().SetActiveWeapon();
  IsMoving = false;
}

void UserCharacterMono::Move(NavigationSystem&, const Vector3& targetPos, float duration) {
  Engine::Logger::Log(
      fmt::format("MOVE TO : ({:.2f}, {:.2f}, {:.2f}), {}", targetPos.X, targetPos.Y, targetPos.Z, duration));
}

void UserCharacterMono::Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) {
  target.SetDeathAnimationSettings(_weaponSettings ? DeathAnimationSettings::AnyOf(_weaponSettings->DeathAnimatorMono)
                                                   : nullptr);
  if (!skipAnimation) {
    const bool hadFired = _hasFired;
    CharacterAnimationMono().Attack(target, _isPvp);
    if (hadFired && audioManager && _weapon) {
      const SoundField& sound = _weapon->AudioDescription->Description.PrepareShootSound;
      if (!sound.IsEmpty()) audioManager->Play(AudioGroupType::Weapons, sound);
    }
  }
  Engine::Logger::Log("ATTACK : " + target.LandingObjectTransform().Name());
}

void UserCharacterMono::SetDeathAnimationSettings(DeathAnimationSettings* settings) {
  CharacterAnimationMono().DeathAnimationSettings = settings;
}

void UserCharacterMono::GetHit(const Vector3& ownerPos, std::int64_t damage, std::int64_t currentHealth) {
  if (damage <= 0) return;
  CharacterAnimationMono().HitReaction(LandingObjectTransform().Rotation().Inverse() *
                                       Normalized(ownerPos - GetPosition()));
  DamageReceived.Raise(damage, currentHealth);
}

void UserCharacterMono::SpawnDamageNumbers(const Vector3& target, std::int64_t damageValue) {
  if (!_messages) return;
  _messages->RootObject->SetPosition(target);
  _messages->Submit(static_cast<float>(damageValue));
}

void UserCharacterMono::Death(ICharacterObject*, Shared::SharedAwardResult, AudioManager* audioManager,
                              Engine::Camera*) {
  TryStopMoving();
  CharacterAnimationMono().Death();
  // An action that was cut short never reports its end.
  AnimationEnded();
  if (audioManager && _isPvp && !_isSelfCharacter) {
    audioManager->Play(AudioGroupType::Pvp, audioManager->References.PvpAudioDescription.OtherDeathSound);
  } else if (audioManager) {
    audioManager->Play(AudioGroupType::Additional,
                       audioManager->References.AdditionalMusicAudioDescription.CharacterDeathSound);
  }
  Engine::Logger::Log("DEATH");
}

void UserCharacterMono::Revive() {
  CharacterAnimationMono().Revive();
  Revived.Raise();
}

void UserCharacterMono::PlayHeal() {
  _rootHeal->Play();
}

void UserCharacterMono::StopHeal() {
  _loopHeal->Stop();
}

}  // namespace Zendrik::Game
