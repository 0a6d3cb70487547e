#include "Zendrik.Scripts/Interface/HealthBars/AnimatedProgress.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game {

void AnimatedProgressComponent::SetProgress(float share) {
  _damage->SetFillAmount(share);
  _health->SetFillAmount(share);
}

void AnimatedProgressComponent::ModifyProgress(float share) {
  _damage->SetFillAmount(_health->FillAmount());
  _health->SetFillAmount(share);
}

bool AnimatedProgressComponent::IsCompleted() const {
  const float target = _isRestoreHealth ? 1 : _damage->FillAmount();
  return _health->FillAmount() == target;
}

// Called in each frame. Moves the bar that is not yet where it should be.
void AnimatedProgressComponent::Animate() {
  if (IsCompleted()) {
    _isRestoreHealth = false;
    return;
  }

  // Either the health bar rises until it is full, or the damage bar follows the health bar.
  Engine::Image& bar = _isRestoreHealth ? *_health : *_damage;
  const float target = _isRestoreHealth ? 1 : _health->FillAmount();
  const float maxStep = std::max(_speed * Engine::Time::Delta(), 0.0f);
  const float present = bar.FillAmount();
  bar.SetFillAmount(std::clamp(target, present - maxStep, present + maxStep));
}

}  // namespace Zendrik::Game
