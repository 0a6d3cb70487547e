// Effects in a base: weather, and small things that move by themselves.
#include <cmath>

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Objects/Object.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// A fish, which swims in one of several ways.
struct BuilderWeatherFishContainerMono : Engine::Component {
  Ref<Engine::Animator> Animator;
  float DelayMax = 0;
  int AnimationIDMin = 0, AnimationIDMax = 0;

  // Chooses at random in which way the fish swims, and how fast.
  void DrawFish() const {
    const auto lastWay = static_cast<float>(AnimationIDMax - AnimationIDMin);
    const float way = std::nearbyint(Engine::Random::Value() * lastWay);
    Animator->SetInteger("AnimationID", AnimationIDMin + static_cast<int>(way));
    Animator->SetFloat("Delay", Engine::Random::Value() * DelayMax);
  }

  using Self = BuilderWeatherFishContainerMono;
  static constexpr Members<&Self::Animator, &Self::DelayMax, &Self::AnimationIDMin, &Self::AnimationIDMax>
      DeclareFields;
};

// All fish of a base. They swim differently at each visit.
struct BuilderWeatherFishSystemMono : Engine::Component {
  std::vector<Ref<BuilderWeatherFishContainerMono>> FishContainers;

  void OnEnabled() override {
    for (const auto& fish : FishContainers) fish->DrawFish();
  }
  static constexpr Members<&BuilderWeatherFishSystemMono::FishContainers> DeclareFields;
};

// Rain that is light at some visits and heavy at others.
struct BuilderWeatherRainRandomizerMono : Engine::Component {
  Ref<Engine::ParticleSystem> ParticleSystem;
  float MinParticles = 0, MaxParticles = 0;  // drops in a second

  void OnEnabled() override { ParticleSystem->Rate = Engine::Random::Range(MinParticles, MaxParticles); }
  using Self = BuilderWeatherRainRandomizerMono;
  static constexpr Members<&Self::ParticleSystem, &Self::MinParticles, &Self::MaxParticles> DeclareFields;
};

struct VfxSplineMoverMono : Engine::Component {
  Ref<Engine::SplineContainer> SplineContainer;
  Ref<Engine::Object> VfxTransform;
  float AnimationTime = 0.7714286f, AnimationDelay = 0.5f;

  void OnEnabled() override { StartRoutine(Move()); }

  // Moves an effect, such as a spark, once along the spline.
  Framework::Awaiter<> Move() {
    co_await Engine::Seconds(AnimationDelay);
    for (float secondsLeft = AnimationTime; secondsLeft > 0; secondsLeft -= Engine::Time::Delta()) {
      const float share = 1 - secondsLeft / AnimationTime;  // how much of the way the effect has made
      VfxTransform->SetLocalPosition(SplineContainer->Splines.at(0).Position(share));
      co_await Engine::NextFrame();
    }
  }

  using Self = VfxSplineMoverMono;
  static constexpr Members<&Self::SplineContainer, &Self::VfxTransform, &Self::AnimationTime, &Self::AnimationDelay>
      DeclareFields;
};

const Engine::Register<BuilderWeatherFishContainerMono, BuilderWeatherFishSystemMono, BuilderWeatherRainRandomizerMono,
                       VfxSplineMoverMono>
    classes;

}  // namespace Zendrik::Game
