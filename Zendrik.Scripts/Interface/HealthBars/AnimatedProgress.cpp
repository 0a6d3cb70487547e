#include "Zendrik.Scripts/Interface/HealthBars/AnimatedProgress.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game {

// Shows this health at once. 1 is full health.
void AnimatedProgressComponent::SetProgress(float share) {
  _damage->SetFillAmount(share);
  _health->SetFillAmount(share);
}

// Shows a new health. Behind the health bar, the damage bar still shows the old health, so that the player sees how
// much was lost. Animate then moves the damage bar to the new health.
void AnimatedProgressComponent::ModifyProgress(float share) {
  _damage->SetFillAmount(_health->FillAmount());
  _health->SetFillAmount(share);
}

// Returns true if neither of the two bars has to move any more.
bool AnimatedProgressComponent::IsCompleted() const {
  const float health = _health->FillAmount();
  return _isRestoreHealth ? health == 1 : health == _damage->FillAmount();
}

// Called in each frame. Behind the health bar lies the damage bar, which still shows the health that was lost a moment
// ago. Usually, only the damage bar moves. After a call of RestoreHealth, the health bar fills up instead.
void AnimatedProgressComponent::Animate() {
  if (IsCompleted()) {
    _isRestoreHealth = false;  // the bars have arrived
  } else if (_isRestoreHealth) {
    MoveTowards(*_health, 1);  // the health bar rises until it is full
  } else {
    MoveTowards(*_damage, _health->FillAmount());  // the damage bar shrinks to the health bar
  }
}

// Moves a bar closer to `target`, as far as it can move in one frame.
void AnimatedProgressComponent::MoveTowards(Engine::Image& bar, float target) const {
  const float maxStep = std::max(_speed * Engine::Time::Delta(), 0.0f);
  const float present = bar.FillAmount();
  bar.SetFillAmount(std::clamp(target, present - maxStep, present + maxStep));
}

}  // namespace Zendrik::Game
