#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace DataBinding {
class TweenAnimation;
}

namespace Zendrik::Game {

// An effect on a tile, for which scenarios never wait.
class VFXObject : public LandingZoneObject {
 public:
  std::vector<Ref<Engine::ParticleSystem>> VFXSparks, VFXSmoke;
  Ref<DataBinding::TweenAnimation> VfxTweenSmoke, VfxTweenDecal;

  void Init() override;
  using LandingZoneObject::Init;
  void DisableObject(bool immediately) override;
  void Death(ICharacterObject*, Shared::SharedAwardResult, AudioManager*, Engine::Camera*) override {}
  bool IsCurrentProcess() const override { return false; }
  void SpeedUp() override {}

  void Update() override;
  static void DeclareFields(Framework::Fields<VFXObject> fields);

 private:
  void VfxSmokeOnComplete();

  bool _isAboutToPlay = false;  // whether the next Update starts the effect
  Framework::Subscription _smokeFaded;
};

}  // namespace Zendrik::Game
