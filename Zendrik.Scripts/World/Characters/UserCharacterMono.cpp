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

// Also makes `anchor` the parent of `thing`, so that both move together.
void PlaceRelativeTo(Engine::Object& thing, Engine::Object& anchor, const CustomTransform& offset) {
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

// `_customization` shows the look that the player has chosen.
void UserCharacterMono::OnCreated() {
  using Framework::On;
  _currentGender = _customization->CurrentGender;
  _genderChanged = _customization->GenderChanged.Listen(On<&UserCharacterMono::OnGenderChanged>(this));
  _partChanged = _customization->PartChanged.Listen(On<&UserCharacterMono::AnimationPartChanged>(this));
  _weaponChanged = _customization->WeaponChanged.Listen(On<&UserCharacterMono::OnWeaponChanged>(this));
  if (_messages) _messages->Init(_isPvp);  // shows damage as numbers; scenes without fights don't have it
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
  // If the character has a weapon, the controller is chosen later, when the weapon is put into the hand of the new
  // body.
  if (!_isWeaponEnabled) ChooseController();
}

void UserCharacterMono::AnimationPartChanged(Shared::BodyPartType part, bool isAnimated) {
  constexpr int lookAtBackpack = 0, lookAtClothes = 1;
  if (isAnimated) PlayAction(part == Shared::BodyPartType::Backpack ? lookAtBackpack : lookAtClothes);
}

void UserCharacterMono::OnWeaponChanged(WeaponViewDescription* weapon) {
  SetWeapon(weapon, GameManager::AudioManager);
}

void UserCharacterMono::SetWeapon(WeaponViewDescription* weapon, AudioManager* audioManager) {
  if (!weapon) {
    RemoveWeapon(audioManager);
    return;
  }
  Game::CharacterAnimationMono* const rig = FindRig();
  if (!rig) return;  // the character has no body that could hold a weapon

  // The settings hold the weapon's template, and say how the character holds the weapon.
  ContainerWeaponSettings& settings = *weapon->ContainerWeaponSettings;
  RemoveWeapon(audioManager);  // the previous one
  if (!settings.Weapon) {
    Engine::Logger::LogError("in container weapon settings " + settings.Name() + " null weapon. need assign that");
    return;
  }

  const WeaponHold& hold = settings.Hold(_currentGender);
  CreateWeapon(*rig, settings, hold);
  _weapon = weapon;
  _weaponSettings = settings;
  _audioManager = audioManager;

  // SetWeaponEnabled also makes the character move as the new weapon requires.
  SetWeaponEnabled(_isWeaponEnabled, _isInventory);

  // From now on, the character can aim with this weapon. LandingObjectTransform is the object of the whole character.
  rig->AimIk->Init(LandingObjectTransform(), *rig->Animator, hold.OffsetArmIKLanding, settings.IsLeftHandSpawn);
}

// `rig` moves the body that gets the weapon.
void UserCharacterMono::CreateWeapon(Game::CharacterAnimationMono& rig, const ContainerWeaponSettings& settings,
                                     const WeaponHold& hold) {
  const AimIKMono& body = *rig.AimIk;  // names the places on the body for weapons
  Engine::Object& hand = settings.IsLeftHandSpawn ? *body.WeaponLeft : *body.WeaponRight;
  Engine::Object& weapon = hand.AddChild(settings.Weapon->Owner().Clone());
  PlaceRelativeTo(weapon, hand, hold.OffsetWeapon);
  _weaponInstance = weapon.Find<WeaponMonoContainer>();
  rig.Weapon = _weaponInstance;

  // Some weapons have another part, such as a quiver, which hangs on the character's back.
  const auto& equipment = _weaponInstance->AdditionalEquipment;
  if (equipment) PlaceRelativeTo(*equipment, *body.AdditionalEquipment, hold.OffsetAdditionalEquipment);

  // The left hand holds the weapon at `secondGrip`, a part of the weapon, which is moved to suit this body.
  const auto& secondGrip = _weaponInstance->ParentLeftHand;
  if (secondGrip) PlaceRelativeTo(*secondGrip, *secondGrip->Parent(), hold.OffsetLeftHand);

  _shot = _weaponInstance->OnSpawnProjectileEvent.Listen(Framework::On<&UserCharacterMono::OnShot>(this));
}

void UserCharacterMono::RemoveWeapon(AudioManager* audioManager) {
  if (!_weaponInstance) return;
  FreeWeaponSounds(audioManager);
  _shot = {};                                 // stops listening to the weapon's shots
  _weaponInstance->Owner().SetActive(false);  // because Destroy takes effect only at the end of the frame
  Engine::Destroy(std::exchange(_weaponInstance, {})->Owner());
}

// OnShot has loaded the sounds at the first shot.
void UserCharacterMono::FreeWeaponSounds(AudioManager* audioManager) {
  const bool areLoaded = std::exchange(_hasFired, false);
  if (areLoaded && audioManager && _weapon) audioManager->Free(_weapon->AudioDescription.Get());
}

// The weapon's sounds stay loaded until the weapon is taken away.
void UserCharacterMono::OnShot() {
  if (!_audioManager || !_weapon || !_weapon->AudioDescription) return;
  const bool isFirstShot = !std::exchange(_hasFired, true);
  if (isFirstShot) Framework::Forget(_audioManager->Preload(_weapon->AudioDescription.Get()));
  _audioManager->Play(AudioGroupType::Weapons, _weapon->AudioDescription->Description.ShootSound);
}

void UserCharacterMono::SetWeaponEnabled(bool isEnabled, bool isInventory) {
  _isWeaponEnabled = isEnabled;
  _isInventory = isInventory;
  if (_weaponInstance) {
    _weaponInstance->Owner().SetActive(isEnabled);
    if (_weaponInstance->AdditionalEquipment) _weaponInstance->AdditionalEquipment->SetActive(isEnabled);
  }

  // The clips with which the character moves depend on whether it holds a weapon, and on the kind of scene.
  ChooseController();
}

// An animator controller has the clips with which the character moves.
Ref<Engine::AnimatorController> UserCharacterMono::ControllerFor(const WeaponHold& hold) const {
  if (_isInventory) return hold.CustomizationAnimator;
  if (!_isPvp) return hold.AnimatorController;
  return _isSelfCharacter ? hold.PvpStandPlayerAnimator : hold.PvpStandOtherAnimator;
}

// A controller holds all clips with which the character moves.
void UserCharacterMono::ChooseController() {
  Game::CharacterAnimationMono* const rig = FindRig();
  // If the weapon hasn't been loaded yet, SetWeapon will call this function again.
  const bool isWeaponMissing = _isWeaponEnabled && !_weaponSettings;
  if (!rig || isWeaponMissing) return;

  Ref<Engine::AnimatorController> chosen = _currentGender == GenderType::Male ? _manController : _femaleController;
  if (_isWeaponEnabled) chosen = ControllerFor(_weaponSettings->Hold(_currentGender));

  // Setting the same controller again would start its clips from the beginning.
  if (chosen != rig->Animator->Controller()) rig->Animator->SetController(chosen.Get());
}

void UserCharacterMono::PlayAction(int index) {
  Engine::Animator& animator = *CharacterAnimationMono().Animator;
  animator.SetBool("IsInventory", _isInventory);
  animator.SetInteger(AnimatorParameters::ActionIndex, index);
  animator.SetTrigger(AnimatorParameters::ActionTrigger);
}

void UserCharacterMono::PlayPvpAction(int index) {
  _isProcessingPvpEvent = true;  // the fight waits until AnimationEnded sets this to false

  // The end of an earlier gesture may just be being reported, and must not reach AnimationEnded any more. So first end
  // the old subscription. If the new one began before that, the event would keep the old one instead.
  _actionEnded = {};
  _actionEnded = CharacterAnimationMono().CharacterAnimatedEvents->AnimationStateEnded.Listen(
      Framework::On<&UserCharacterMono::AnimationEnded>(this));
  PlayAction(index);
}

void UserCharacterMono::AnimationEnded() {
  _actionEnded = {};
  _isProcessingPvpEvent = false;  // the fight, which has waited for this, goes on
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
  CharacterAnimationMono().SetActiveWeapon();  // a clip may have hidden the weapon
  IsMoving = false;
}

// The scenarios of the board move the character.
void UserCharacterMono::Move(NavigationSystem&, const Vector3& targetPos, float duration) {
  Engine::Logger::Log(
      fmt::format("MOVE TO : ({:.2f}, {:.2f}, {:.2f}), {}", targetPos.X, targetPos.Y, targetPos.Z, duration));
}

// An attack does no damage here: the fight calls GetHit of the target.
void UserCharacterMono::Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) {
  ChooseFallOf(target);
  if (!skipAnimation) ShowAttack(target, audioManager);
  Engine::Logger::Log("ATTACK : " + target.LandingObjectTransform().Name());
}

// The weapon's settings list several ways to fall, and one is chosen at random.
void UserCharacterMono::ChooseFallOf(ICharacterObject& target) const {
  DeathAnimationSettings* const fall =
      _weaponSettings ? DeathAnimationSettings::AnyOf(_weaponSettings->DeathAnimatorMono) : nullptr;
  target.SetDeathAnimationSettings(fall);
}

// The weapon's sounds are loaded at its first shot, so the first attack goes without the sound of the weapon being made
// ready.
void UserCharacterMono::ShowAttack(ICharacterObject& target, AudioManager* audioManager) {
  const bool isFirstAttack = !_hasFired;  // is read now, because Attack may fire the first shot
  CharacterAnimationMono().Attack(target, _isPvp);

  if (isFirstAttack || !audioManager || !_weapon) return;
  const SoundField& sound = _weapon->AudioDescription->Description.PrepareShootSound;
  if (!sound.IsEmpty()) audioManager->Play(AudioGroupType::Weapons, sound);
}

void UserCharacterMono::SetDeathAnimationSettings(DeathAnimationSettings* settings) {
  CharacterAnimationMono().DeathAnimationSettings = settings;
}

void UserCharacterMono::GetHit(const Vector3& attackerPosition, std::int64_t damage, std::int64_t currentHealth) {
  if (damage <= 0) return;
  const Vector3 towardsAttacker = Normalized(attackerPosition - GetPosition());
  // HitReaction needs the direction relative to the character.
  CharacterAnimationMono().HitReaction(LandingObjectTransform().Rotation().Inverse() * towardsAttacker);
  DamageReceived.Raise(damage, currentHealth);
}

// Shows the damage that this character has done to somebody, at the place `target`.
void UserCharacterMono::SpawnDamageNumbers(const Vector3& target, std::int64_t damageValue) {
  if (!_messages) return;  // scenes without fights have none
  _messages->RootObject->SetPosition(target);
  _messages->Submit(static_cast<float>(damageValue));
}

// The parameters without a name are for things that give a reward, such as chests.
void UserCharacterMono::Death(ICharacterObject*, Shared::SharedAwardResult, AudioManager* audioManager,
                              Engine::Camera*) {
  TryStopMoving();
  CharacterAnimationMono().Death();
  AnimationEnded();  // the fall also ends a gesture, such as greeting, for which the fight may be waiting
  if (audioManager) PlayDeathSound(*audioManager);
  Engine::Logger::Log("DEATH");
}

void UserCharacterMono::PlayDeathSound(AudioManager& audioManager) const {
  const AudioReferences& sounds = audioManager.References;
  const bool isOtherPlayer = _isPvp && !_isSelfCharacter;
  if (isOtherPlayer) {
    audioManager.Play(AudioGroupType::Pvp, sounds.PvpAudioDescription.OtherDeathSound);
  } else {
    audioManager.Play(AudioGroupType::Additional, sounds.AdditionalMusicAudioDescription.CharacterDeathSound);
  }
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
