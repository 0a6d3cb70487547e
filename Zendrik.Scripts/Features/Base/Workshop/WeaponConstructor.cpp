/*
 * Hides the parts of a weapon model and brings them into place one after the other. SetWeapon puts
 * the parts into their start state, and CardUpgraded then finds a part by its index and starts its
 * animation. A composite part passes both calls on to its children, while a simple part ends in
 * OnArrived, which a grade part uses to hide what it replaces. Until SetWeapon has been called,
 * CardUpgraded and Completed only log a warning.
 */
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponConstructor.h"

#include "Engine/Log/Logger.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/Tween.h"

namespace Zendrik::Game {

const Engine::Register<WeaponConstructorAbstractPartMono, WeaponConstructorMainPartMono,
                       WeaponConstructorCompositePartMono, WeaponConstructorSimplePartMono,
                       WeaponConstructorGradePartMono, WeaponConstructorPartsGroupMono, WeaponConstructorMono>
    classes;

void WeaponConstructorCompositePartMono::SetStartPosition() {
  for (const auto& part : AdditionalParts) part->SetStartPosition();
}

// Each child runs its own animation and arrival, so nothing here waits until they have all
// arrived.
void WeaponConstructorCompositePartMono::StartPartAnimation(bool immediately) {
  for (const auto& part : AdditionalParts) part->StartPartAnimation(immediately);
}

void WeaponConstructorSimplePartMono::SetStartPosition() {
  PartMesh->SetActive(false);
  PartAnimation->PlayInvert(true);
}

void WeaponConstructorSimplePartMono::StartPartAnimation(bool immediately) {
  PartMesh->SetActive(true);
  PartAnimation->Play(immediately);
  // Without a flight there are no arrival effects, but OnArrived must still run, or a grade part
  // would leave the replaced parts visible.
  if (immediately) return OnArrived();
  // The model can be destroyed while a part is still flying, for example by ClearCurrentWeapon, so
  // the callback tests its Ref first.
  PartAnimation->AddOnFinish([self = Ref(this)] {
    if (self) self->StartFinalEffect();  // plays the effects of the arrival, and calls OnArrived too
  });
}

void WeaponConstructorSimplePartMono::StartFinalEffect() {
  for (const auto& effect : FinalEffects) effect->Play();
  if (ImpactParticles) ImpactParticles->Play();
  OnArrived();
}

void WeaponConstructorSimplePartMono::DeclareFields(Framework::Fields<WeaponConstructorSimplePartMono> fields) {
  using Self = WeaponConstructorSimplePartMono;
  MembersAfter<WeaponConstructorAbstractPartMono, &Self::PartMesh, &Self::PartAnimation, &Self::FinalEffects,
               &Self::ImpactParticles>()(fields);
}

void WeaponConstructorGradePartMono::OnArrived() {
  for (const auto& part : ReplaceParts) part->SetActive(false);
}

void WeaponConstructorGradePartMono::DeclareFields(Framework::Fields<WeaponConstructorGradePartMono> fields) {
  MembersAfter<WeaponConstructorSimplePartMono, &WeaponConstructorGradePartMono::ReplaceParts>()(fields);
}

WeaponConstructorAbstractPartMono* WeaponConstructorPartsGroupMono::Part(int index) const {
  // With three parts, 0 to 2 are valid, while -1 and 3 give null, which callers have to test for.
  const bool exists = index >= 0 && index < std::ssize(WeaponParts);
  return exists ? WeaponParts[static_cast<std::size_t>(index)].Get() : nullptr;
}

void WeaponConstructorPartsGroupMono::DeclareFields(Framework::Fields<WeaponConstructorPartsGroupMono> fields) {
  using Self = WeaponConstructorPartsGroupMono;
  Members<&Self::WeaponParts, &Self::WeaponObject, &Self::FinalCameraAngle, &Self::CompleeteAnimation>()(fields);
}

// The parts of the weapon stay hidden until the player has made them.
void WeaponConstructorMono::SetWeapon(WeaponConstructorPartsGroupMono& weapon) {
  for (const auto& part : weapon.WeaponParts) part->SetStartPosition();
  CurrentWeaponConstructor = weapon;
  if (weapon.WeaponObject) weapon.WeaponObject->SetActive(true);
}

bool WeaponConstructorMono::HasWeapon() const {
  if (!CurrentWeaponConstructor) Engine::Logger::LogWarning("Not setting current building");
  return static_cast<bool>(CurrentWeaponConstructor);
}

// Shows a new part of the weapon. If `immediately` is true, shows all parts up to this one instead, without animations.
// The unnamed parameters only matter in a base, where there are several buildings and cards.
void WeaponConstructorMono::CardUpgraded(int, int, int partIndex, bool immediately, bool, bool) {
  if (!HasWeapon()) return;
  // For partIndex 2, this runs parts 0, 1 and 2 if `immediately` is true, otherwise only part 2.
  // The order must ascend, so that a later part can hide what an earlier one has just shown. An
  // immediate call with -1 shows nothing.
  const int first = immediately ? 0 : partIndex;
  for (int index = first; index <= partIndex; ++index) {
    auto* const part = CurrentWeaponConstructor->Part(index);
    if (part) part->StartPartAnimation(immediately);
  }
}

void WeaponConstructorMono::Completed(int, bool) {
  if (HasWeapon()) CurrentWeaponConstructor->CompleeteAnimation->Play();
}

}  // namespace Zendrik::Game
