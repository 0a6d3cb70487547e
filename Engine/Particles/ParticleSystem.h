#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Rendering/Renderer.h"
#include "Orvane.Framework/Events/Event.h"

// Shows many small things that fly for a moment, such as sparks or confetti. In content, a pair of numbers is a range,
// from which each particle gets a random value:
//
//   "ParticleSystem": { "Burst": 12, "Lifetime": [0.4, 0.7], "Speed": [2, 4], "Spread": 40, "Gravity": 9,
//                       "Size": 0.15, "Shape": "Box", "Colors": ["Gold", "#FFFFFF"] }
//
// Particles fly along the object's Y axis. They also move when nothing is drawn, so code can wait for their end.
namespace Engine {

class Sprite;

struct Particle {
  Vector3 Position, Velocity;
  Vector3 Turn;  // how it is turned, in degrees about each axis
  float Size = 1;
  Engine::Color Color;
  float StartLifetime = 1, RemainingLifetime = 1;  // in seconds; it disappears when nothing remains
  std::uint32_t Seed = 0;                          // a random number, which decides on its colour and how it spins
  Vector4 Custom1, Custom2;                        // for code that needs to remember something about the particle

  float Age() const { return StartLifetime > 0 ? 1 - RemainingLifetime / StartLifetime : 1; }  // from 0 to 1
};

class ParticleSystem : public Renderer {
 public:
  int Burst = 0;                    // how many particles appear at the beginning of each round
  float Rate = 0;                   // how many more appear per second
  float Duration = 1;               // how many seconds a round takes
  bool Loops = false;               // if true, a new round begins when one has ended
  bool PlaysAutomatically = false;  // if true, it plays whenever its object becomes active
  int MaxParticles = 1000;          // no more than this exist at the same time

  Vector2 Lifetime{1, 1}, Speed, Size{0.2f, 0.2f};
  float Spread = 180;  // how many degrees they may fly away from the Y axis; at 180, they fly in all directions
  Vector3 Area;        // the size of the box in which they appear
  float Gravity = 0;
  float Spin = 0;  // how many degrees they turn per second, at most
  // A particle that comes close to the camera would hide the whole screen. So it fades, and becomes invisible when its
  // height is this share of the picture's height.
  float LargestShare = 0.3f;
  // If true, particles stay where they are when the object moves. If false, they move with it.
  bool UsesWorldSpace = true;

  std::vector<Engine::Color> Colors;
  Curve SizeOverLife{{{0.6f, 1, 0, 0}, {1, 0, 0, 0}}};  // 1 is the particle's full size, at each share of its life
  Curve AlphaOverLife;  // how opaque it is at each share of its life; fully if there are no keys
  Engine::Shape Shape = Engine::Shape::Sphere;
  Ref<Engine::Mesh> Mesh;      // drawn instead of the shape, if there is one
  Ref<Engine::Sprite> Sprite;  // drawn instead of both, and always turned to the camera

  // All particles that currently exist, the oldest first. Code may change them.
  std::vector<Particle> Particles;

  // Play, Stop, Clear and IsAlive also apply to all particle systems on objects below this one. An inactive object has
  // no particles, so Play does nothing for it.
  void Play();
  // Ends the flow of new particles. Those that exist fly on.
  void Stop();
  void Clear();
  // Returns true as long as new particles may appear or some still exist.
  bool IsAlive() const;

  // This works even if the system isn't playing. The new particles are the last ones in Particles.
  void Emit(int count);

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<ParticleSystem> fields);
  static void DeclareMethods(Methods<ParticleSystem> methods);

 private:
  void Start();  // Play, for this system alone
  void Advance();
  const Engine::Mesh& ShownMesh() const;
  Matrix PlaceOf(const Particle& particle, float size, const RenderQueue& queue, const Matrix& toWorld) const;

  bool _isEmitting = false;
  float _time = 0;  // how many seconds of the round have passed
  float _owed = 0;  // how much of the next particle is due, from 0 to 1: a slow Rate gives less than one per frame
  Framework::Subscription _frames;
};

}  // namespace Engine
