#pragma once

#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Cards/FingerClipHelper.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace DataBinding {
class EventSystemClickHandlerComponent;
class StateElementBase;
}  // namespace DataBinding

// The screen of the workshop: the weapon's name, a mark for each of its parts, and the button that adds the next part.
namespace Zendrik::Game {

class BuilderProgressUIPresenter;
struct BuildingView;
class PriceContainerUIPresenter;
class VibrationFeedbackComponent;

// The row of marks, one for each part of the weapon.
struct WeaponGradesUIView : UIView {
  enum State { Inactive, Available, Done };

  std::vector<Ref<DataBinding::StateElementBase>> WeaponGrades;
  Ref<VibrationFeedbackComponent> VibrationFeedback;

  // Marks the part with this index as the next one, and all parts before it as done.
  void SetGrade(int availableIndex) const;
  static void DeclareFields(Framework::Fields<WeaponGradesUIView> fields);
};

// The place of the upgrade button. When the weapon is finished, a bar replaces the button and fills once.
class WeaponUpgradeSwitchUIView : public UIView {
 public:
  // Shows the button.
  void SetUpgrading();
  // Shows the bar.
  void SetDone();
  bool IsCurrentProcess() const { return _progress > 0; }  // the bar is filling

  void Update() override;
  void OnDisabled() override { _progress = 0; }
  static void DeclareFields(Framework::Fields<WeaponUpgradeSwitchUIView> fields);

 private:
  Ref<DataBinding::StateElementBase> _upgradeSwitchState;  // 0 shows the button, 1 the bar
  Ref<Engine::Image> _doneProgressBar;
  float _doneAnimationDuration = 1;
  float _progress = 0;  // how many seconds are left until the bar is full
};

struct WeaponScreenUIView : UIView {
  Game::FingerClipSetting FingerClipSetting;
  Ref<UIView> ProgressUIView, PriceUIView;
  Ref<WeaponGradesUIView> GradesUIView;
  Ref<WeaponUpgradeSwitchUIView> UpgradeSwitchUIView;
  Ref<Engine::Button> CloseButton;
  Ref<DataBinding::EventSystemClickHandlerComponent> UpgradeButton;
  Ref<Engine::Text> Title;

  static void DeclareFields(Framework::Fields<WeaponScreenUIView> fields);
};

class WeaponScreenUIPresenter final : public BlockerSingletonUIPresenter<WeaponScreenUIView>,
                                      public IAvailableForPopupView,
                                      public IStateActivatePopUpUIHandler<EquipState>,
                                      public IStateDeActivatePopUpUIHandler<EquipState>,
                                      public IProcessableObject {
 public:
  WeaponScreenUIPresenter(IUIFeedbackContext& feedback, Shared::IUser& user);

  // Shows how many parts of all weapons together the player has made.
  void InitPresenters(const Shared::BuilderDescription& builder);
  // Shows which parts of the weapon have been made, and what the next part costs. When the weapon is finished, a bar
  // begins to fill, and the screen can't be closed any more.
  void FillView(const Shared::BuildingData& weapon, const BuildingView& look);
  void SetCloseButtonActive(bool isActive);

  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HandleBackButton() override;
  // Returns true while the bar for a finished weapon is filling.
  bool IsCurrentProcess() const override { return View() && View()->UpgradeSwitchUIView->IsCurrentProcess(); }
  void SpeedUp() override {}

 private:
  void OnActivateState(CancellationToken) override { ShowView(false); }
  void OnDeactivate() override { HideView(false); }
  void OnSetView() override;
  void Subscribe() override;
  void ShowFinished() const;
  void ShowUpgradeButton(const Shared::BuildingData& weapon, bool isUpgraded);

  Shared::IUser& _user;
  BuilderProgressUIPresenter& _progress;
  PriceContainerUIPresenter& _price;
};

}  // namespace Zendrik::Game
