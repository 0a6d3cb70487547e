#include "Zendrik.Scripts/Features/Board/Actors/VFXObject.h"

#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/Tween.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<VFXObject> classes;

}  // namespace

void VFXObject::DeclareFields(Framework::Fields<VFXObject> fields) {
  using Self = VFXObject;
  MembersAfter<LandingZoneObject, &Self::VFXSparks, &Self::VFXSmoke, &Self::VfxTweenSmoke, &Self::VfxTweenDecal>()(
      fields);
}

// Prepares the effect for a new use. Update starts it in the next frame, because only then the object stands in its
// place and all its parts are active.
void VFXObject::Init() {
  LandingZoneObject::Init();
  _smokeFaded = {};  // no longer waits for the old smoke to fade; otherwise, the new smoke would stop at that moment
  _isAboutToPlay = true;
  if (VfxTweenSmoke) VfxTweenSmoke->StopAndReset();
  if (VfxTweenDecal) VfxTweenDecal->StopAndReset();
}

// Starts the effect in the first frame after Init.
void VFXObject::Update() {
  if (!_isAboutToPlay) return;
  _isAboutToPlay = false;
  for (const auto& sparks : VFXSparks) sparks->Play();
  for (const auto& smoke : VFXSmoke) smoke->Play();
}

// Lets the effect fade out: sparks, a mark on the ground (the decal) and smoke. Smoke goes on rising while it fades,
// and VfxSmokeOnComplete stops it when it has faded.
void VFXObject::DisableObject(bool immediately) {
  LandingZoneObject::DisableObject(immediately);
  _isAboutToPlay = false;  // if the effect hasn't started yet, Update doesn't start it any more
  for (const auto& sparks : VFXSparks) sparks->Stop();
  if (VfxTweenDecal) VfxTweenDecal->Play(immediately);
  // Without an animation that lets the smoke fade, the smoke stops at once.
  if (!VfxTweenSmoke) {
    VfxSmokeOnComplete();
    return;
  }

  // Subscribe before the tween starts, because it may already end within Play.
  _smokeFaded = VfxTweenSmoke->Complete.Listen(Framework::On<&VFXObject::VfxSmokeOnComplete>(this));
  VfxTweenSmoke->Play(immediately);
}

// Called when the smoke has faded: no more smoke rises.
void VFXObject::VfxSmokeOnComplete() {
  _smokeFaded = {};
  for (const auto& smoke : VFXSmoke) smoke->Stop();
}

}  // namespace Zendrik::Game
