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
  return _health->FillAmount() == (_isRestoreHealth ? 1 : _damage->FillAmount());
}

void AnimatedProgressComponent::Animate() {
  if (IsCompleted()) {
    _isRestoreHealth = false;
    return;
  }
  Engine::Image& moved = _isRestoreHealth ? *_health : *_damage;
  const float step = std::max(_speed * Engine::Time::Delta(), 0.0f), now = moved.FillAmount();
  moved.SetFillAmount(std::clamp(_isRestoreHealth ? 1 : _health->FillAmount(), now - step, now + step));
}

}  // namespace Zendrik::Game
