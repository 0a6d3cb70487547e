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

  void SetSpeed(float speed) { _speed = speed; }  // 0.5 means half of the bar in a second
  void SetProgress(float share);                  // 1 is full health
  void ModifyProgress(float share);
  void RestoreHealth() { _isRestoreHealth = true; }  // slowly

  bool IsCompleted() const;  // neither bar is moving
  void Animate();            // call this in each frame

 private:
  void MoveTowards(Engine::Image& bar, float target) const;

  Engine::Ref<Engine::Image> _health, _damage;
  float _speed = 0;
  bool _isRestoreHealth = false;  // true from the call of RestoreHealth until the health bar is full
};

}  // namespace Zendrik::Game
