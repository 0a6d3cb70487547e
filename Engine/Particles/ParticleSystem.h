#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Rendering/Renderer.h"
#include "Orvane.Framework/Events/Event.h"

// Small things that fly for a while. Pairs of numbers are ranges from which each particle draws:
//
//   "ParticleSystem": { "Burst": 12, "Lifetime": [0.4, 0.7], "Speed": [2, 4], "Spread": 40, "Gravity": 9,
//                       "Size": 0.15, "Shape": "Box", "Colors": ["Gold", "#FFFFFF"] }
//
// They leave along the object's Y, and live and end in the same way whether they are drawn or not.
namespace Engine {

class Sprite;

struct Particle {
  Vector3 Position, Velocity;
  Vector3 Turn;  // in degrees
  float Size = 1;
  Engine::Color Color;
  float StartLifetime = 1, RemainingLifetime = 1;  // it ends in the frame in which nothing remains
  std::uint32_t Seed = 0;
  Vector4 Custom1, Custom2;

  // From 0 to 1.
  float Age() const { return StartLifetime > 0 ? 1 - RemainingLifetime / StartLifetime : 1; }
};

class ParticleSystem : public Renderer {
 public:
  int Burst = 0;       // at the beginning of each round
  float Rate = 0;      // in each second
  float Duration = 1;  // of a round
  bool Loops = false;
  bool PlaysAutomatically = false;  // each time that it becomes active
  int MaxParticles = 1000;

  Vector2 Lifetime{1, 1}, Speed, Size{0.2f, 0.2f};
  float Spread = 180;  // degrees away from Y; 180 is every direction
  Vector3 Area;        // the box in which they begin
  float Gravity = 0;
  float Spin = 0;  // degrees in a second, at most
  // Of the picture's height. One that comes closer to the camera than that is left out, and fades before.
  float LargestShare = 0.3f;
  // Otherwise they go along with the object.
  bool UsesWorldSpace = true;

  std::vector<Engine::Color> Colors;
  Curve SizeOverLife{{{0.6f, 1, 0, 0}, {1, 0, 0, 0}}};
  Curve AlphaOverLife;  // opaque without keys
  Engine::Shape Shape = Engine::Shape::Sphere;
  Ref<Engine::Mesh> Mesh;      // in place of the shape
  Ref<Engine::Sprite> Sprite;  // in place of both, facing the camera

  // The live ones, the oldest first. Code may change them.
  std::vector<Particle> Particles;

  // These four take the systems on objects below along. An inactive one does not play, and has no particles.
  void Play();
  void Stop();
  void Clear();
  // Emitting, or with particles that still live.
  bool IsAlive() const;

  // Now, whether it plays or not; the new ones are the last of the particles.
  void Emit(int count);

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<ParticleSystem> fields);
  static void DeclareMethods(Methods<ParticleSystem> methods);

 private:
  void Start();
  void Advance();

  bool _isEmitting = false;
  float _time = 0;  // in the round
  float _owed = 0;  // of the next particle
  Framework::Subscription _frames;
};

}  // namespace Engine
