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

// Returns a random direction that is at most this many degrees away from the Y axis.
Vector3 DirectionWithin(float degrees) {
  // All directions must be equally likely. They are if all heights are: when a ball is cut into slices of the same
  // height, each slice has the same part of the surface.
  const float height = Random::Range(std::cos(degrees * std::numbers::pi_v<float> / 180), 1.0f);
  const float angle = Random::Range(0.0f, 2 * std::numbers::pi_v<float>);
  const float distanceFromAxis = std::sqrt(std::max(0.0f, 1 - height * height));
  return {distanceFromAxis * std::cos(angle), height, distanceFromAxis * std::sin(angle)};
}

// `Spin` is how fast particles turn at most. Returns how much of it applies to this one, from -1 to 1 for each axis.
// The numbers come from the particle's seed, so it always spins in the same way.
Vector3 SharesOfSpin(const Particle& particle) {
  const auto fromBits = [&](int shift) { return static_cast<float>(particle.Seed >> shift & 255) / 127.5f - 1; };
  return {fromBits(4), fromBits(12), fromBits(20)};
}

float ValueOverLife(const Curve& curve, const Particle& particle) {
  return curve.Keys.empty() ? 1 : curve.At(particle.Age());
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
  const bool isRepeating = _isEmitting && Loops;
  if (!IsActiveInScene() || isRepeating) return;
  _isEmitting = Loops || Rate > 0;  // otherwise, there is only the burst
  _time = _owed = 0;
  Emit(Burst);
}

void ParticleSystem::Emit(int count) {
  if (!IsActiveInScene() || count <= 0) return;

  // With UsesWorldSpace, particles have positions in the world, so they begin where the object is now. Otherwise, their
  // positions are relative to the object.
  const Matrix space = UsesWorldSpace ? Owner().ToWorld() : Matrix();
  for (; count > 0 && std::ssize(Particles) < MaxParticles; --count) {
    Particle& particle = Particles.emplace_back();
    const Vector3 placeInArea{DrawFrom({-0.5f, 0.5f}), DrawFrom({-0.5f, 0.5f}), DrawFrom({-0.5f, 0.5f})};
    particle.Position = space.Point(placeInArea * Area);
    const Vector3 direction = space.Direction(DirectionWithin(Spread));
    particle.Velocity = direction * DrawFrom(Speed);
    particle.Size = DrawFrom(Size) * Length(space.Y);  // a larger object has larger particles
    particle.StartLifetime = DrawFrom(Lifetime);
    particle.RemainingLifetime = particle.StartLifetime;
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
    particle.Turn += SharesOfSpin(particle) * (Spin * seconds);  // Spin is the greatest speed
  }
  if (!Particles.empty()) std::erase_if(Particles, [](const Particle& one) { return one.RemainingLifetime <= 0; });
  if (!_isEmitting) return;

  // At a rate of 10 particles per second, a frame of 1/60 s adds only a sixth of a particle. _owed adds up these parts
  // until they make a whole particle.
  _owed += Rate * seconds;
  Emit(Framework::ToInteger<int>(_owed));
  _owed -= std::floor(_owed);

  _time += seconds;
  if (_time < Duration) return;
  _time = 0;
  _isEmitting = Loops;
  if (Loops) Emit(Burst);  // the next round begins
}

const Engine::Mesh& ParticleSystem::ShownMesh() const {
  if (Sprite) return Engine::Mesh::Of(Engine::Shape::Quad);  // a flat square, on which the sprite is drawn
  return Mesh ? *Mesh : Engine::Mesh::Of(Shape);
}

Matrix ParticleSystem::PlaceOf(const Particle& particle, float size, const RenderQueue& queue,
                               const Matrix& toWorld) const {
  // A sprite always faces the camera. Only Turn.Z counts, which turns the sprite like the hand of a clock.
  const Rotation rotation = Sprite ? Rotation() : Rotation::FromEuler(particle.Turn);
  Matrix place(Placement{.Position = particle.Position, .Rotation = rotation, .Scale = {size, size, size}});
  if (!UsesWorldSpace) place = toWorld * place;
  if (!Sprite) return place;
  return queue.FacingCamera(place) * Matrix(Placement{{}, Rotation::FromEuler({0, 0, particle.Turn.Z})});
}

void ParticleSystem::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  if (Particles.empty()) return;
  // These settings count only if the particles have no material with a shader. Otherwise, the shader decides whether
  // they are lit or transparent.
  Surface look = Sprite ? Look({.IsLit = false, .IsTransparent = true, .IsTwoSided = true}) : Look();
  if (Sprite) look.Show(*Sprite);
  const Engine::Mesh& mesh = ShownMesh();
  const Bounds& bounds = mesh.Bounds();
  const float meshSize = std::max({bounds.Size.X, bounds.Size.Y, bounds.Size.Z});

  for (const Particle& particle : Particles) {
    const float size = particle.Size * ValueOverLife(SizeOverLife, particle);
    if (size <= 0) continue;
    const Matrix place = PlaceOf(particle, size, queue, toWorld);

    // A particle close to the camera would hide the whole picture. So it begins to fade at half of LargestShare, and is
    // invisible at LargestShare.
    const float shareOfPicture = queue.ShareOfHeight(place.Point(bounds.Center), meshSize * Length(place.Y));
    const float visibleShare = std::clamp(2 - 2 * shareOfPicture / LargestShare, 0.0f, 1.0f);

    const auto [r, g, b, a] = particle.Color;
    const float alpha = ValueOverLife(AlphaOverLife, particle);
    Surface surface = look;
    surface.Color = {look.Color.R * r, look.Color.G * g, look.Color.B * b, look.Color.A * a * alpha * visibleShare};
    queue.Add(mesh, place, surface);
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
