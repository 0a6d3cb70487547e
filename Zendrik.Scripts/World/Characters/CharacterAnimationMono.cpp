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

// The name of the animator's layer for flinching, and of the state in this layer in which the character flinches.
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

// Animation clips can say when the weapon appears or disappears, and when the character stops aiming.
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

// The damage isn't done here, but by the fight.
void CharacterAnimationMono::Attack(ICharacterObject& target, bool isPvp) {
  SetTarget(target);
  if (Weapon) Weapon->WeaponAttack(target, isPvp);  // tells the weapon its target, and shows the flash

  // There are two clips for an attack.
  Animator->SetInteger(AnimatorParameters::AttackIndex, Engine::Random::Range(0, 2));
  Animator->SetTrigger(AnimatorParameters::Attack);

  // For some weapons, such as a crossbow, the clip calls ProjectileRelease at the right moment. All others shoot now.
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

// `direction` leads to the attacker, relative to how the character is turned.
void CharacterAnimationMono::HitReaction(const Vector3& direction) {
  using Engine::Random::Range;
  const int layer = Animator->LayerIndex(HitLayerAndState);
  if (layer < 0) return;  // this animator can't show it
  const bool isFlinching =
      Animator->NextState(layer).Name == HitLayerAndState || Animator->CurrentState(layer).Name == HitLayerAndState;
  if (isFlinching) return;

  Animator->SetLayerWeight(layer, Range(0.25f, 1.0f));
  Animator->SetFloat(AnimatorParameters::HitSpeed, Range(0.85f, 1.25f));

  // DirectionHit is between 0.5 and 1 for a hit from the right, and between -0.5 and -1 for one from the left.
  const float side = Range(std::abs(direction.X), 1.0f) * 0.5f + 0.5f;
  Animator->SetFloat(AnimatorParameters::DirectionHit, direction.X > 0 ? side : -side);
  Animator->SetTrigger(AnimatorParameters::HitReaction);
}

// Called after the clips have moved the body.
void CharacterAnimationMono::LateUpdate() {
  const bool hasSecondGrip = Weapon && Weapon->ParentLeftHand;
  if (hasSecondGrip && Animator->IsActiveInScene()) OnAnimatorIK();
}

// Turns the left arm towards the weapon, so that the left hand holds it too. The next frame's clip turns the arm back,
// so the turns don't add up.
void CharacterAnimationMono::OnAnimatorIK() {
  // The animator says how firmly the left hand holds the weapon at the moment: from 0, not at all, to 1.
  WeaponIk = Animator->GetFloat(AnimatorParameters::LeftHandWeightIK);
  if (!LeftArm || WeaponIk <= 0) return;

  // With a rotation of 0, the arm hangs down. `lifted` makes it point ahead, and `towardsWeapon` turns it from there to
  // the weapon.
  const Engine::Rotation lifted = Engine::Rotation::FromEuler({-90, 0, 0});
  const Engine::Rotation towardsWeapon =
      Engine::Rotation::Looking(Weapon->ParentLeftHand->Position() - LeftArm->Position());
  const Engine::Rotation reaching = towardsWeapon * lifted;  // first `lifted`, and then `towardsWeapon`
  LeftArm->SetRotation(Engine::Rotation::Slerp(LeftArm->Rotation(), reaching, std::min(WeaponIk, 1.0f)));
}

// The attacker has set DeathAnimationSettings, which say how the character falls.
void CharacterAnimationMono::Death() {
  const bool isLying = !Animator->IsEnabled();
  if (isLying) return;

  // While the character lies, no clip may move its body. Rebind also ends the present clip, so that the character just
  // stands when Revive switches the animator on again.
  Animator->SetEnabled(false);
  Animator->Rebind();
  StopAiming();
  if (Weapon) DropWeapon();
  DeathAnimator->KillCharacter(DeathAnimationSettings.Get());
}

void CharacterAnimationMono::DropWeapon() {
  Engine::Object& weapon = Weapon->Owner();
  _dropped = {Weapon, weapon.Parent(), weapon.Local()};
  weapon.SetParent(nullptr, Engine::Keep::WorldPlacement);
  Weapon->EnablePhysics(Owner().Position().Y);
}

void CharacterAnimationMono::Revive() {
  DeathAnimator->StandUp();
  Animator->SetEnabled(true);
  PickUpWeapon();
}

// Puts the weapon that the character dropped when it died back into its hand.
void CharacterAnimationMono::PickUpWeapon() {
  const std::optional<Dropped> dropped = std::exchange(_dropped, {});
  if (!dropped || !dropped->Weapon) return;

  Engine::Object& weapon = dropped->Weapon->Owner();
  const bool hasHand = static_cast<bool>(dropped->Parent);
  if (!hasHand) {
    Engine::Destroy(weapon);
    return;
  }
  dropped->Weapon->DisablePhysics();
  weapon.SetParent(dropped->Parent.Get());
  weapon.SetLocal(dropped->Local);
}

}  // namespace Zendrik::Game
