#include "Engine/Particles/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Engine/Classes/Methods.h"
#include "Engine/Frames/FrameLoop.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {
namespace {

const Register<ParticleSystem> classes;

float DrawFrom(Vector2 range) {
  return Random::Range(range.X, range.Y);
}

Vector3 DirectionWithin(float degrees) {
  const float up = Random::Range(std::cos(degrees * std::numbers::pi_v<float> / 180), 1.0f);
  const float around = Random::Range(0.0f, 2 * std::numbers::pi_v<float>);
  const float out = std::sqrt(std::max(0.0f, 1 - up * up));
  return {out * std::cos(around), up, out * std::sin(around)};
}

}  // namespace

void ParticleSystem::DeclareFields(Framework::Fields<ParticleSystem> fields) {
  using Self = ParticleSystem;
  Framework::Members<&Self::Burst, &Self::Rate, &Self::Duration, &Self::Loops, &Self::PlaysAutomatically,
                     &Self::MaxParticles, &Self::Lifetime, &Self::Speed, &Self::Size, &Self::Spread, &Self::Area,
                     &Self::Gravity, &Self::Spin, &Self::LargestShare, &Self::UsesWorldSpace, &Self::Colors,
                     &Self::SizeOverLife, &Self::AlphaOverLife, &Self::Shape, &Self::Mesh, &Self::Sprite>()(fields);
  Renderer::DeclareFields(fields);
}

void ParticleSystem::DeclareMethods(Methods<ParticleSystem> methods) {
  methods("PlayParticles", &ParticleSystem::Play);
  methods("StopParticles", &ParticleSystem::Stop);
}

void ParticleSystem::Play() {
  for (ParticleSystem* system : Owner().FindAllInChildren<ParticleSystem>()) system->Start();
}

void ParticleSystem::Stop() {
  for (ParticleSystem* system : Owner().FindAllInChildren<ParticleSystem>()) system->_isEmitting = false;
}

void ParticleSystem::Clear() {
  for (ParticleSystem* system : Owner().FindAllInChildren<ParticleSystem>()) system->Particles.clear();
}

bool ParticleSystem::IsAlive() const {
  return std::ranges::any_of(Owner().FindAllInChildren<ParticleSystem>(), [](const ParticleSystem* system) {
    return system->_isEmitting || !system->Particles.empty();
  });
}

void ParticleSystem::Start() {
  if (!IsActiveInScene() || (_isEmitting && Loops)) return;
  _isEmitting = Loops || Rate > 0;
  _time = _owed = 0;
  Emit(Burst);
}

void ParticleSystem::Emit(int count) {
  if (!IsActiveInScene() || count <= 0) return;
  const Matrix space = UsesWorldSpace ? Owner().ToWorld() : Matrix();
  for (; count > 0 && std::ssize(Particles) < MaxParticles; --count) {
    Particle& particle = Particles.emplace_back();
    const Vector3 within{DrawFrom({-0.5f, 0.5f}), DrawFrom({-0.5f, 0.5f}), DrawFrom({-0.5f, 0.5f})};
    particle.Position = space.Point(within * Area);
    particle.Velocity = space.Direction(DirectionWithin(Spread));
    particle.Velocity = particle.Velocity * DrawFrom(Speed);
    particle.Size = DrawFrom(Size) * Length(space.Y);
    particle.StartLifetime = particle.RemainingLifetime = DrawFrom(Lifetime);
    particle.Seed = static_cast<std::uint32_t>(Random::Range(0, INT32_MAX));
    if (!Colors.empty()) particle.Color = Colors[particle.Seed % Colors.size()];
  }
}

void ParticleSystem::Advance() {
  const float seconds = Time::Delta();
  for (Particle& particle : Particles) {
    particle.RemainingLifetime -= seconds;
    particle.Velocity.Y -= Gravity * seconds;
    particle.Position += particle.Velocity * seconds;
    const auto spin = [&](int shift) { return static_cast<float>(particle.Seed >> shift & 255) / 127.5f - 1; };
    particle.Turn += Vector3{spin(4), spin(12), spin(20)} * (Spin * seconds);
  }
  if (!Particles.empty()) std::erase_if(Particles, [](const Particle& one) { return one.RemainingLifetime <= 0; });
  if (!_isEmitting) return;

  _owed += Rate * seconds;
  Emit(Framework::ToInteger<int>(_owed));
  _owed -= std::floor(_owed);
  if ((_time += seconds) < Duration) return;
  _time = 0;
  _isEmitting = Loops;
  if (Loops) Emit(Burst);
}

void ParticleSystem::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  if (Particles.empty()) return;
  Surface look = Sprite ? Look({.IsLit = false, .IsTransparent = true, .IsTwoSided = true}) : Look();
  if (Sprite) look.Show(*Sprite);
  const Engine::Mesh& mesh = Mesh && !Sprite ? *Mesh : Engine::Mesh::Of(Sprite ? Engine::Shape::Quad : Shape);
  const Bounds& bounds = mesh.Bounds();
  const float extent = std::max({bounds.Size.X, bounds.Size.Y, bounds.Size.Z});
  for (const Particle& particle : Particles) {
    const float size = particle.Size * (SizeOverLife.Keys.empty() ? 1 : SizeOverLife.At(particle.Age()));
    if (size <= 0) continue;
    Matrix placed(
        Placement{particle.Position, Sprite ? Rotation() : Rotation::FromEuler(particle.Turn), {size, size, size}});
    if (!UsesWorldSpace) placed = toWorld * placed;
    if (Sprite)
      placed = queue.FacingCamera(placed) * Matrix(Placement{{}, Rotation::FromEuler({0, 0, particle.Turn.Z})});
    Surface surface = look;
    const auto [r, g, b, a] = particle.Color;
    const float alpha = AlphaOverLife.Keys.empty() ? 1 : AlphaOverLife.At(particle.Age());
    const float share = queue.ShareOfHeight(placed.Point(bounds.Center), extent * Length(placed.Y));
    const float nearness = std::clamp(2 - 2 * share / LargestShare, 0.0f, 1.0f);
    surface.Color = {look.Color.R * r, look.Color.G * g, look.Color.B * b, look.Color.A * a * alpha * nearness};
    queue.Add(mesh, placed, surface);
  }
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  _frames = FrameLoop::Current().At(FramePoint::Motion).Listen(Framework::On<&ParticleSystem::Advance>(this));
  if (PlaysAutomatically) Start();
}

void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  _frames = {};
  _isEmitting = false;
  Particles.clear();
}

}  // namespace Engine
