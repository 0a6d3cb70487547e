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

// Prepares the effect for a new use. Update starts it in the next frame: only then the object stands in its place, with
// all its parts active.
void VFXObject::Init() {
  LandingZoneObject::Init();
  // The smoke of the last use may still be fading out. When it has, VfxSmokeOnComplete would stop all smoke, even the
  // new one. So don't call it any more.
  _smokeFaded = {};
  _isAboutToPlay = true;
  if (VfxTweenSmoke) VfxTweenSmoke->StopAndReset();
  if (VfxTweenDecal) VfxTweenDecal->StopAndReset();
}

void VFXObject::Update() {
  if (!_isAboutToPlay) return;
  _isAboutToPlay = false;
  for (const auto& sparks : VFXSparks) sparks->Play();
  for (const auto& smoke : VFXSmoke) smoke->Play();
}

// Lets the effect fade out. Smoke goes on rising meanwhile, until VfxSmokeOnComplete stops it.
void VFXObject::DisableObject(bool immediately) {
  LandingZoneObject::DisableObject(immediately);
  _isAboutToPlay = false;  // if the effect hasn't started yet, Update doesn't start it any more
  for (const auto& sparks : VFXSparks) sparks->Stop();
  if (VfxTweenDecal) VfxTweenDecal->Play(immediately);
  if (!VfxTweenSmoke) {
    VfxSmokeOnComplete();
    return;
  }

  // Subscribe before the tween starts, because it may already end within Play.
  _smokeFaded = VfxTweenSmoke->Complete.Listen(Framework::On<&VFXObject::VfxSmokeOnComplete>(this));
  VfxTweenSmoke->Play(immediately);
}

void VFXObject::VfxSmokeOnComplete() {
  _smokeFaded = {};
  for (const auto& smoke : VFXSmoke) smoke->Stop();
}

}  // namespace Zendrik::Game
