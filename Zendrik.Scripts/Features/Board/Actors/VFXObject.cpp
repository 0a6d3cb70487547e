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

// The effects begin with the next update: by then it stands in its place, and all its parts are active.
void VFXObject::Init() {
  LandingZoneObject::Init();
  _smokeFaded = {};
  _isAboutToPlay = true;
  if (VfxTweenSmoke) VfxTweenSmoke->StopAndReset();
  if (VfxTweenDecal) VfxTweenDecal->StopAndReset();
}

void VFXObject::Update() {
  if (!std::exchange(_isAboutToPlay, false)) return;
  for (const auto& sparks : VFXSparks) sparks->Play();
  for (const auto& smoke : VFXSmoke) smoke->Play();
}

void VFXObject::DisableObject(bool immediately) {
  LandingZoneObject::DisableObject(immediately);
  _isAboutToPlay = false;
  for (const auto& sparks : VFXSparks) sparks->Stop();
  if (VfxTweenDecal) VfxTweenDecal->Play(immediately);
  if (!VfxTweenSmoke) return VfxSmokeOnComplete();
  _smokeFaded = {};
  _smokeFaded = VfxTweenSmoke->Complete.Listen(Framework::On<&VFXObject::VfxSmokeOnComplete>(this));
  VfxTweenSmoke->Play(immediately);
}

void VFXObject::VfxSmokeOnComplete() {
  _smokeFaded = {};
  for (const auto& smoke : VFXSmoke) smoke->Stop();
}

}  // namespace Zendrik::Game
