#pragma once

#include "Engine/Objects/Entity.h"

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// A health bar that jumps, and behind it a damage bar that catches up. Both are filled images.
class AnimatedProgressComponent {
 public:
  AnimatedProgressComponent(Engine::Ref<Engine::Image> health, Engine::Ref<Engine::Image> damage)
      : _health(health), _damage(damage) {}

  // In whole bars a second.
  void SetSpeed(float speed) { _speed = speed; }
  // Both at once.
  void SetProgress(float share);
  void ModifyProgress(float share);
  // Lets the health bar fill up.
  void RestoreHealth() { _isRestoreHealth = true; }

  bool IsCompleted() const;
  // Once in a frame.
  void Animate();

 private:
  Engine::Ref<Engine::Image> _health, _damage;
  float _speed = 0;
  bool _isRestoreHealth = false;
};

}  // namespace Zendrik::Game
