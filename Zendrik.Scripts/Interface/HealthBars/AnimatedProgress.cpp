#include "Zendrik.Scripts/Interface/HealthBars/AnimatedProgress.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game {

void AnimatedProgressComponent::SetProgress(float share) {
  _damage->SetFillAmount(share);
  _health->SetFillAmount(share);
}

// The damage bar lies behind the health bar, and still shows the old health.
void AnimatedProgressComponent::ModifyProgress(float share) {
  _damage->SetFillAmount(_health->FillAmount());
  _health->SetFillAmount(share);
}

bool AnimatedProgressComponent::IsCompleted() const {
  const float health = _health->FillAmount();
  return _isRestoreHealth ? health == 1 : health == _damage->FillAmount();
}

// The damage bar lies behind the health bar, and still shows the health that was lost a moment ago.
void AnimatedProgressComponent::Animate() {
  if (IsCompleted()) {
    _isRestoreHealth = false;  // the bars have arrived
  } else if (_isRestoreHealth) {
    MoveTowards(*_health, 1);  // the health bar rises until it is full
  } else {
    MoveTowards(*_damage, _health->FillAmount());  // the damage bar shrinks to the health bar
  }
}

void AnimatedProgressComponent::MoveTowards(Engine::Image& bar, float target) const {
  const float maxStep = std::max(_speed * Engine::Time::Delta(), 0.0f);
  const float present = bar.FillAmount();
  bar.SetFillAmount(std::clamp(target, present - maxStep, present + maxStep));
}

}  // namespace Zendrik::Game
