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
  const float angle = AnyWithin({-Spread, Spread}) * std::numbers::pi_v<float> / 180;
  const Engine::Vector2 velocity = Engine::Vector2{std::sin(angle), std::cos(angle)} * AnyWithin(Speed);
  return _particles.emplace_back(from, velocity, AnyWithin(Size), AnyWithin(Lifetime));
}

void InterfaceParticles::Emit(int count) {
  for (; count > 0 && IsActiveInScene(); --count) Add(Rectangle().Area().At({AnyWithin({0, 1}), AnyWithin({0, 1})}));
}

void InterfaceParticles::EmitAt(Engine::Vector2 screenPosition) {
  if (IsActiveInScene()) Add(Rectangle().ScreenToLocal(screenPosition));
}

void InterfaceParticles::Send(int count, Engine::Vector2 screenPosition, const std::function<void()>& onHit) {
  if (!IsActiveInScene()) return onHit();
  Emit(count);
  for (Particle& particle : std::span(_particles).last(static_cast<std::size_t>(count))) {
    particle.Goal = Rectangle().ScreenToLocal(screenPosition);
    particle.OnHit = onHit;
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
  for (const auto& hit : hits) hit();
}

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
    const float share = particle.Age / particle.Lifetime;
    Engine::Vector2 at = particle.From + particle.Velocity * particle.Age;
    at.Y -= Gravity * particle.Age * particle.Age / 2;
    if (particle.Goal) at = at + (*particle.Goal - at) * (share * share);
    const float half = particle.Size / 2 * (particle.Goal ? 1 : std::min(1.0f, 3 * (1 - share)));
    quads.Add({at - Engine::Vector2{half, half}, at + Engine::Vector2{half, half}}, region,
              Engine::Color32::Of(Color()));
  }
}

}  // namespace Zendrik::Game
