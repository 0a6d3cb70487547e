#pragma once

#include <functional>
#include <vector>

#include "Engine/Interface/Image.h"

namespace Zendrik::Game {

// Copies of its sprite that fly about on a screen, from anywhere in its rectangle. Pairs of numbers are ranges:
//
//   "InterfaceParticles": { "Sprite": "✨", "Burst": 8, "Speed": [200, 400], "Size": [32, 56] }
class InterfaceParticles : public Engine::Image {
 public:
  int Burst = 8;
  Engine::Vector2 Lifetime{0.5f, 0.8f}, Speed{200, 400}, Size{32, 56};
  float Spread = 180;  // degrees away from straight up
  float Gravity = 0;

  InterfaceParticles() { RaycastTarget = false; }

  // While it is inactive, it has no particles.
  void Play() { Emit(Burst); }
  void Emit(int count);
  void EmitAt(Engine::Vector2 screenPosition);
  // These curve to a place on the screen, and call back as each one arrives there, or is taken away.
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

  std::vector<Particle> _particles;
};

}  // namespace Zendrik::Game
