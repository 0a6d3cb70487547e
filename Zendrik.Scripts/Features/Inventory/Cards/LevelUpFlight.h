#pragma once

#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Interface/Effects/InterfaceParticles.h"

namespace Zendrik::Game {

// Carries the picture of a new look from its card, which is the parent, up to its slot, and leaves a trail of sparks.
struct LevelUpFlight : Engine::Component {
  Engine::Ref<Engine::Image> MovingImage;  // inactive between flights
  Engine::Ref<InterfaceParticles> Trail;
  float AppearDuration = 0.2f, AnimationDuration = 0.45f;
  Engine::Curve MoveCurve = Engine::Curve::Ease();

  // The caller stops it before either object goes.
  Framework::Awaiter<> Play(Engine::Ref<Engine::Sprite> picture, const Engine::Object& slot);

  void OnDisabled() override;

  using Self = LevelUpFlight;
  static constexpr Framework::Members<&Self::MovingImage, &Self::Trail, &Self::AppearDuration, &Self::AnimationDuration,
                                      &Self::MoveCurve>
      DeclareFields{};
};

}  // namespace Zendrik::Game
