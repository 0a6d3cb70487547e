#pragma once

#include "Engine/Objects/Entity.h"

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// Two bars, one behind the other. When somebody loses health, the health bar in front jumps to the new value. The
// damage bar behind it follows slowly, and so shows how much was lost.
class AnimatedProgressComponent {
 public:
  AnimatedProgressComponent(Engine::Ref<Engine::Image> health, Engine::Ref<Engine::Image> damage)
      : _health(health), _damage(damage) {}

  // Sets how fast the damage bar follows: 0.5 means half of the bar in a second.
  void SetSpeed(float speed) { _speed = speed; }
  // Sets both bars at once. 1 is full health.
  void SetProgress(float share);
  // Sets the health bar at once. The damage bar then follows slowly.
  void ModifyProgress(float share);
  // Lets the health bar rise slowly until it is full.
  void RestoreHealth() { _isRestoreHealth = true; }

  // Returns true if neither bar is moving.
  bool IsCompleted() const;
  // Moves the bars. Call this in each frame.
  void Animate();

 private:
  void MoveTowards(Engine::Image& bar, float target) const;

  Engine::Ref<Engine::Image> _health, _damage;
  float _speed = 0;
  bool _isRestoreHealth = false;  // true from the call of RestoreHealth until the health bar is full
};

}  // namespace Zendrik::Game
