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

// The health bar over an enemy on the board. The damage bar behind it shows how much the last hit has taken away, and
// shrinks until it is as short as the health bar.
class HealthBarUIView : public UIView {
 public:
  void Init(Engine::Object& followTarget, const Vector3& additionalOffset);
  void SetSize(bool increased);
  // These take the part of the health that is left, from 0 to 1.
  void SetHealth(float percentage) { _bars->SetProgress(percentage); }
  void ModifyHealth(float percentage) { _bars->ModifyProgress(percentage); }

  void Show(bool useAnimation, Completion completion = {}) override;
  // With an animation, this waits until the damage bar is as short as the health bar.
  void Hide(bool useAnimation, Completion completion = {}) override;

  void OnCreated() override;
  void LateUpdate() override;
  static void DeclareFields(Framework::Fields<HealthBarUIView> fields);

 private:
  bool HasCaughtUp() const;

  Ref<DataBinding::StateElementBase> _barState;  // state 0 is the normal size, state 1 the larger one
  Ref<Engine::Image> _healthBar, _damageBar;
  Vector3 _offset;  // from the enemy, in the world
  float _damageSpeed = 1;

  std::optional<AnimatedProgressComponent> _bars;
  FollowingComponent _following;
  std::optional<Completion> _requestedHide;  // set while Hide waits for the damage bar
};

// The view is destroyed together with this presenter.
class HealthBarUIPresenter : public UIViewPresenter<HealthBarUIView>,
                             public ICombatScreenHealthBar,
                             public IAvailableForPopupView {
 public:
  void Show() override { ShowView(); }
  void Hide() override { HideView(/*useAnimation=*/false); }
  void SetHealth(float health, float maxHealth) override;
  void ModifyHealth(float health, float maxHealth) override;
};

}  // namespace Zendrik::Game
