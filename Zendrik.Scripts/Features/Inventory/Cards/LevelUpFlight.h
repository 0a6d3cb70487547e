#pragma once

#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Interface/Effects/InterfaceParticles.h"

namespace Zendrik::Game {

// An animation for an item that gets a new look: its picture flies from the card to the item's place beside the
// character, and leaves a trail of sparks.
struct LevelUpFlight : Engine::Component {
  Engine::Ref<Engine::Image> MovingImage;  // only active while it flies
  Engine::Ref<InterfaceParticles> Trail;
  float AppearDuration = 0.2f;      // how many seconds the picture grows before it flies off
  float AnimationDuration = 0.45f;  // how many seconds it flies
  Engine::Curve MoveCurve = Engine::Curve::Ease();

  // The caller must stop this before `slot` or this component is destroyed.
  Framework::Awaiter<> Play(Engine::Ref<Engine::Sprite> picture, const Engine::Object& slot);

  void OnDisabled() override;

  using Self = LevelUpFlight;
  static constexpr Framework::Members<&Self::MovingImage, &Self::Trail, &Self::AppearDuration, &Self::AnimationDuration,
                                      &Self::MoveCurve>
      DeclareFields{};
};

}  // namespace Zendrik::Game
