#pragma once

#include <functional>
#include <vector>

#include "Engine/Interface/Image.h"

namespace Zendrik::Game {

// Particles on a screen, such as sparks or flying coins. Each shows the sprite of this image, and starts somewhere in
// its rectangle. Where a member has two numbers, each particle gets a random value between them:
//
//   "InterfaceParticles": { "Sprite": "✨", "Burst": 8, "Speed": [200, 400], "Size": [32, 56] }
class InterfaceParticles : public Engine::Image {
 public:
  int Burst = 8;
  Engine::Vector2 Lifetime{0.5f, 0.8f}, Speed{200, 400}, Size{32, 56};
  float Spread = 180;  // by how many degrees particles may fly away from straight up; 180 is in all directions
  float Gravity = 0;

  InterfaceParticles() { RaycastTarget = false; }

  // Play, Emit and EmitAt do nothing while the object is switched off.
  void Play() { Emit(Burst); }
  void Emit(int count);
  void EmitAt(Engine::Vector2 screenPosition);
  // Adds particles that fly to a place on the screen. Calls `onHit` for each of them when it arrives, or when the
  // object is switched off before that. If the object is switched off already, only calls `onHit` once.
  void Send(int count, Engine::Vector2 screenPosition, const std::function<void()>& onHit);
  bool IsAlive() const { return !_particles.empty(); }

  void Update() override;
  void OnDisabled() override;

  static void DeclareFields(Framework::Fields<InterfaceParticles> fields);
  static void DeclareMethods(Engine::Methods<InterfaceParticles> methods);

 protected:
  void PopulateMesh(Engine::Quads& quads) override;

 private:
  struct Particle {
    Engine::Vector2 From, Velocity;
    float Size, Lifetime;
    float Age = 0;
    std::optional<Engine::Vector2> Goal{};
    std::function<void()> OnHit{};
  };

  Particle& Add(Engine::Vector2 from);
  Engine::Vector2 PositionOf(const Particle& particle) const;

  std::vector<Particle> _particles;
};

}  // namespace Zendrik::Game
