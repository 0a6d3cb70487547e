#include "Zendrik.Scripts/Features/Board/Fights/Combat/EnemyHealthBar.h"

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/States/StateElement.h"

namespace Zendrik::Game {
namespace {

const Register<HealthBarUIView> classes;

}  // namespace

void HealthBarUIView::DeclareFields(Framework::Fields<HealthBarUIView> fields) {
  using Self = HealthBarUIView;
  UIView::DeclareFields(fields);
  Members<&Self::_barState, &Self::_healthBar, &Self::_damageBar, &Self::_offset, &Self::_damageSpeed>()(fields);
}

void HealthBarUIView::OnCreated() {
  _bars.emplace(_healthBar, _damageBar).SetSpeed(_damageSpeed);
}

void HealthBarUIView::Init(Engine::Object& followTarget, const Vector3& additionalOffset) {
  _following.SetFollower(Engine::Rectangle::Of(Owner())).SetTarget(followTarget).SetOffset(additionalOffset + _offset);
}

void HealthBarUIView::SetSize(bool increased) {
  _barState->SetState(increased ? 1 : 0);
}

void HealthBarUIView::Show(bool useAnimation, Completion completion) {
  _requestedHide.reset();  // a Hide that still waits doesn't count any more
  UIView::Show(useAnimation, std::move(completion));
  _following.Reposition();
}

// After a hit, the damage bar behind the health bar shrinks slowly, until it is as short as the health bar.
bool HealthBarUIView::HasCaughtUp() const {
  return _damageBar->FillAmount() - _healthBar->FillAmount() < 0.01f;
}

// After a hit, the damage bar behind the health bar shrinks slowly.
void HealthBarUIView::Hide(bool useAnimation, Completion completion) {
  _requestedHide.reset();  // an earlier Hide that still waits is replaced by this one
  if (!useAnimation || HasCaughtUp()) {
    UIView::Hide(useAnimation, std::move(completion));
  } else {
    _requestedHide = std::move(completion);  // LateUpdate hides the bar when the damage bar has caught up
  }
}

void HealthBarUIView::LateUpdate() {
  _following.Reposition();
  _bars->Animate();
  if (_requestedHide && HasCaughtUp()) Hide(/*useAnimation=*/true, *_requestedHide);  // Hide has waited for this
}

void HealthBarUIPresenter::SetHealth(float health, float maxHealth) {
  View()->SetHealth(health / maxHealth);
}

void HealthBarUIPresenter::ModifyHealth(float health, float maxHealth) {
  View()->ModifyHealth(health / maxHealth);
  const bool isDead = health <= 0;
  if (isDead) {
    HideView();
  } else {
    ShowView();
  }
}

}  // namespace Zendrik::Game
