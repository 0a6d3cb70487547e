#include "Zendrik.Scripts/Interface/Effects/InterfaceParticles.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "Engine/Classes/Methods.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<InterfaceParticles> classes;

float AnyWithin(Engine::Vector2 range) {
  return Engine::Random::Range(range.X, range.Y);
}

}  // namespace

void InterfaceParticles::DeclareFields(Framework::Fields<InterfaceParticles> fields) {
  using Self = InterfaceParticles;
  Framework::MembersAfter<Image, &Self::Burst, &Self::Lifetime, &Self::Speed, &Self::Size, &Self::Spread,
                          &Self::Gravity>()(fields);
}

void InterfaceParticles::DeclareMethods(Engine::Methods<InterfaceParticles> methods) {
  methods("PlayParticles", &InterfaceParticles::Play);
}

InterfaceParticles::Particle& InterfaceParticles::Add(Engine::Vector2 from) {
  const float angle = AnyWithin({-Spread, Spread}) * std::numbers::pi_v<float> / 180;  // 0 is straight up
  const Engine::Vector2 velocity = Engine::Vector2{std::sin(angle), std::cos(angle)} * AnyWithin(Speed);
  return _particles.emplace_back(from, velocity, AnyWithin(Size), AnyWithin(Lifetime));
}

void InterfaceParticles::Emit(int count) {
  if (!IsActiveInScene()) return;
  for (int i = 0; i < count; ++i) {
    const Engine::Vector2 place{AnyWithin({0, 1}), AnyWithin({0, 1})};
    Add(Rectangle().Area().At(place));
  }
}

void InterfaceParticles::EmitAt(Engine::Vector2 screenPosition) {
  if (IsActiveInScene()) Add(Rectangle().ScreenToLocal(screenPosition));
}

// Lets particles fly from here to another place on the screen.
void InterfaceParticles::Send(int count, Engine::Vector2 screenPosition, const std::function<void()>& onHit) {
  // The caller waits for `onHit`, for example to change a number. Without particles, one call is enough for this.
  if (!IsActiveInScene()) return onHit();

  Emit(count);
  for (Particle& particle : std::span(_particles).last(static_cast<std::size_t>(count))) {
    particle.Goal = Rectangle().ScreenToLocal(screenPosition);
    particle.OnHit = onHit;  // called when this particle arrives
  }
}

void InterfaceParticles::Update() {
  if (_particles.empty()) return;
  std::vector<std::function<void()>> hits;
  for (Particle& particle : _particles) {
    particle.Age += Engine::Time::Delta();
    if (particle.Age >= particle.Lifetime && particle.OnHit) hits.push_back(std::move(particle.OnHit));
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
  SetVerticesDirty();

  // Call these functions only now that the loops are over, for they may add particles.
  for (const auto& hit : hits) hit();
}

// The functions `OnHit` are called, so that nobody waits for them forever.
void InterfaceParticles::OnDisabled() {
  Image::OnDisabled();
  SetVerticesDirty();
  for (const Particle& particle : std::exchange(_particles, {})) {
    if (particle.OnHit) particle.OnHit();
  }
}

void InterfaceParticles::PopulateMesh(Engine::Quads& quads) {
  if (!Sprite() || _particles.empty()) return;
  const Engine::TextureRegion region = Sprite()->Region(quads.Magnification);
  for (const Particle& particle : _particles) {
    // Particles without a goal become smaller in the last third of their time.
    const float progress = particle.Age / particle.Lifetime;  // from 0 to 1
    const float scale = particle.Goal ? 1 : std::min(1.0f, 3 * (1 - progress));
    const float halfSize = particle.Size / 2 * scale;

    const Engine::Vector2 middle = PositionOf(particle);
    const Engine::Vector2 corner{halfSize, halfSize};
    quads.Add({middle - corner, middle + corner}, region, Engine::Color32::Of(Color()));
  }
}

Engine::Vector2 InterfaceParticles::PositionOf(const Particle& particle) const {
  Engine::Vector2 position = particle.From + particle.Velocity * particle.Age;
  position.Y -= Gravity * particle.Age * particle.Age / 2;
  if (!particle.Goal) return position;

  // A particle with a goal flies towards it, faster and faster, and reaches it at the end of its time.
  const float progress = particle.Age / particle.Lifetime;  // from 0 to 1
  return position + (*particle.Goal - position) * (progress * progress);
}

}  // namespace Zendrik::Game
