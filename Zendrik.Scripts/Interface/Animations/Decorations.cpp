// JSON files can put these components on objects, and no other code uses them.

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"

namespace Zendrik::Game {
namespace {

// Animation clips can call Emit with the number of particles.
struct ParticlesEmitComponent : Engine::Component {
  Engine::Ref<Engine::ParticleSystem> MyParticleSystem;

  void Emit(int count) { DataBinding::WidgetOf(*this, MyParticleSystem).Emit(count); }

  static constexpr Framework::Members<&ParticlesEmitComponent::MyParticleSystem> DeclareFields{};
  static void DeclareMethods(Engine::Methods<ParticlesEmitComponent> methods) {
    methods("Emit", &ParticlesEmitComponent::Emit);
  }
};

// Plays an animation again and again, each time after a random pause.
class UiAnimationWithRandomDelay : public Engine::Component {
 public:
  Engine::Vector2 MinMaxDelay;
  Engine::Ref<Engine::Animation> UiAnimation;

  void OnStarted() override {
    const Engine::ClipState* clip = DataBinding::WidgetOf(*this, UiAnimation).State();
    const float length = clip ? clip->Length() : 0;

    // The times in MinMaxDelay count from one start to the next. If the animation takes longer than the shortest of
    // them, it starts again within MinMaxDelay.Y seconds after its end instead.
    const bool isPauseTooShort = length > MinMaxDelay.X;
    _secondsBetweenStarts = isPauseTooShort ? Engine::Vector2{length, length + MinMaxDelay.Y} : MinMaxDelay;
    _secondsToNextStart = Engine::Random::Range(_secondsBetweenStarts.X, _secondsBetweenStarts.Y);
  }
  void Update() override {
    if (_secondsToNextStart > 0) {
      _secondsToNextStart -= Engine::Time::Delta();
    } else if (UiAnimation) {
      UiAnimation->Play();
      _secondsToNextStart = Engine::Random::Range(_secondsBetweenStarts.X, _secondsBetweenStarts.Y);
    }
  }

  using Self = UiAnimationWithRandomDelay;
  static constexpr Framework::Members<&Self::MinMaxDelay, &Self::UiAnimation> DeclareFields{};

 private:
  Engine::Vector2 _secondsBetweenStarts;  // the shortest and the longest time
  float _secondsToNextStart = 0;
};

const Engine::Register<ParticlesEmitComponent, UiAnimationWithRandomDelay> classes;

}  // namespace
}  // namespace Zendrik::Game
