#include "Zendrik.Scripts/World/Characters/CharacterAnimationMono.h"

#include <fmt/format.h>

#include <cmath>

#include "Engine/Geometry/Random.h"
#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/World/Characters/AimIKMono.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponMonoContainer.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatorParameters.h"
#include "Zendrik.Scripts/World/LandingZone/DeathAnimatorMono.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CharacterAnimationMono, AdditionalLightContainerMono> classes;

constexpr std::string_view HitLayerAndState = "Hit";

}  // namespace

void CharacterAnimationMono::DeclareFields(Framework::Fields<CharacterAnimationMono> fields) {
  using Self = CharacterAnimationMono;
  Members<&Self::Animator, &Self::AimIk, &Self::CharacterAnimatedEvents, &Self::DeathAnimator, &Self::LeftArm>()(
      fields);
}

void CharacterAnimationMono::DeclareMethods(Engine::Methods<CharacterAnimationMono> methods) {
  methods("ProjectileRelease", &CharacterAnimationMono::ProjectileRelease);
  methods("ProjectileReload", &CharacterAnimationMono::ProjectileReload);
}

void CharacterAnimationMono::OnCreated() {
  if (!Animator) Animator = Owner().Find<Engine::Animator>();
  if (!AimIk) AimIk = Owner().Find<AimIKMono>();
  if (!CharacterAnimatedEvents) CharacterAnimatedEvents = Owner().Find<Game::CharacterAnimatedEvents>();
  if (!DeathAnimator) DeathAnimator = Owner().Find<DeathAnimatorMono>();
  _visibility = CharacterAnimatedEvents->AnimationWeaponVisibilityChange.Listen(
      Framework::On<&CharacterAnimationMono::ShowWeapon>(this));
  _aim = CharacterAnimatedEvents->Aim.Listen(Framework::On<&CharacterAnimationMono::StopAiming>(this));
}

void CharacterAnimationMono::ShowWeapon(bool isShown) {
  Engine::Logger::LogDebug(fmt::format("<color=red> Change weapon visibility {0} </color>", isShown));
  if (Weapon) Weapon->ChangeWeaponVisibility(isShown);
}

void CharacterAnimationMono::StopAiming() {
  if (AimIk) AimIk->DisableTarget();
}

void CharacterAnimationMono::SetTarget(const ICharacterObject& target) {
  if (AimIk) AimIk->SetTarget(target.LandingObjectTransform(), target.HitPoint());
}

void CharacterAnimationMono::Attack(ICharacterObject& target, bool isPvp) {
  SetTarget(target);
  if (Weapon) Weapon->WeaponAttack(target, isPvp);
  Animator->SetInteger(AnimatorParameters::AttackIndex, Engine::Random::Range(0, 2));
  Animator->SetTrigger(AnimatorParameters::Attack);
  if (Weapon && !Weapon->IsSpawnProjectileAnimation) Weapon->SpawnVisualProjectile();
}

void CharacterAnimationMono::ProjectileRelease() {
  if (Weapon) Weapon->SpawnVisualProjectile();
}

void CharacterAnimationMono::ProjectileReload() {
  if (Weapon) Weapon->ReloadProjectile();
}

void CharacterAnimationMono::PreparingAttack() {
  Animator->SetBool(AnimatorParameters::PreparingAttack, true);
}

void CharacterAnimationMono::DisableAnimationOptions() {
  StopAiming();
  Animator->SetBool(AnimatorParameters::PreparingAttack, false);
}

void CharacterAnimationMono::HitReaction(const Vector3& direction) {
  using Engine::Random::Range;
  const int layer = Animator->LayerIndex(HitLayerAndState);
  if (layer < 0 || Animator->NextState(layer).Name == HitLayerAndState ||
      Animator->CurrentState(layer).Name == HitLayerAndState) {
    return;
  }
  Animator->SetLayerWeight(layer, Range(0.25f, 1.0f));
  Animator->SetFloat(AnimatorParameters::HitSpeed, Range(0.85f, 1.25f));
  const float side = Range(std::abs(direction.X), 1.0f) * 0.5f + 0.5f;
  Animator->SetFloat(AnimatorParameters::DirectionHit, direction.X > 0 ? side : -side);
  Animator->SetTrigger(AnimatorParameters::HitReaction);
}

void CharacterAnimationMono::LateUpdate() {
  if (Weapon && Weapon->ParentLeftHand && Animator->IsActiveInScene()) OnAnimatorIK();
}

// Every clip poses the left arm, so what is added here does not add up from frame to frame.
void CharacterAnimationMono::OnAnimatorIK() {
  WeaponIk = Animator->GetFloat(AnimatorParameters::LeftHandWeightIK);
  if (!LeftArm || WeaponIk <= 0) return;
  const Engine::Rotation reaching =
      Engine::Rotation::Looking(Weapon->ParentLeftHand->Position() - LeftArm->Position()) *
      Engine::Rotation::FromEuler({-90, 0, 0});
  LeftArm->SetRotation(Engine::Rotation::Slerp(LeftArm->Rotation(), reaching, std::min(WeaponIk, 1.0f)));
}

void CharacterAnimationMono::Death() {
  if (!Animator->IsEnabled()) return;  // it lies already
  Animator->SetEnabled(false);
  Animator->Rebind();
  StopAiming();
  if (Weapon) {
    Engine::Object& root = Weapon->Owner();
    _dropped = {Weapon, root.Parent(), root.Local()};
    root.SetParent(nullptr, Engine::Keep::WorldPlacement);
    Weapon->EnablePhysics(Owner().Position().Y);
  }
  DeathAnimator->KillCharacter(DeathAnimationSettings.Get());
}

void CharacterAnimationMono::Revive() {
  DeathAnimator->StandUp();
  Animator->SetEnabled(true);
  PickUpWeapon();
}

void CharacterAnimationMono::PickUpWeapon() {
  const std::optional<Dropped> dropped = std::exchange(_dropped, {});
  if (!dropped || !dropped->Weapon) return;
  Engine::Object& root = dropped->Weapon->Owner();
  if (!dropped->Parent) return Engine::Destroy(root);  // the hand has gone
  dropped->Weapon->DisablePhysics();
  root.SetParent(dropped->Parent.Get());
  root.SetLocal(dropped->Local);
}

}  // namespace Zendrik::Game
