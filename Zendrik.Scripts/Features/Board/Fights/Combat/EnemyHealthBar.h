#pragma once

#include <optional>

#include "Zendrik.Scripts/Interface/Components/FollowingComponent.h"
#include "Zendrik.Scripts/Interface/HealthBars/AnimatedProgress.h"
#include "Zendrik.Scripts/Interface/HealthBars/ICombatScreenHealthBar.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace DataBinding {
class StateElementBase;
}

namespace Zendrik::Game {

// The bar over an enemy on the board.
class HealthBarUIView : public UIView {
 public:
  void Init(Engine::Object& followTarget, const Vector3& additionalOffset);
  void SetSize(bool increased);
  // In shares of the bar: at once, or with the damage bar trailing.
  void SetHealth(float percentage) { _bars->SetProgress(percentage); }
  void ModifyHealth(float percentage) { _bars->ModifyProgress(percentage); }

  void Show(bool useAnimation, Completion completion = {}) override;
  // With animation it waits for the damage bar.
  void Hide(bool useAnimation, Completion completion = {}) override;

  void OnCreated() override;
  void LateUpdate() override;
  static void DeclareFields(Framework::Fields<HealthBarUIView> fields);

 private:
  bool HasCaughtUp() const;

  Ref<DataBinding::StateElementBase> _barState;  // of normal size, increased
  Ref<Engine::Image> _healthBar, _damageBar;
  Vector3 _offset;  // from the enemy, in the world
  float _damageSpeed = 1;

  std::optional<AnimatedProgressComponent> _bars;
  FollowingComponent _following;
  std::optional<Completion> _requestedHide;
};

// Takes its view with it. A bar that is emptied hides itself.
class HealthBarUIPresenter : public UIViewPresenter<HealthBarUIView>,
                             public ICombatScreenHealthBar,
                             public IAvailableForPopupView {
 public:
  void Show() override { ShowView(); }
  void Hide() override { HideView(false); }
  void SetHealth(float health, float maxHealth) override;
  void ModifyHealth(float health, float maxHealth) override;
};

}  // namespace Zendrik::Game
