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

// What lies over the workshop: the weapon's name, a mark for each of its parts, and the button that adds the next.
namespace Zendrik::Game {

class BuilderProgressUIPresenter;
struct BuildingView;
class PriceContainerUIPresenter;
class VibrationFeedbackComponent;

struct WeaponGradesUIView : UIView {
  enum State { Inactive, Available, Done };

  std::vector<Ref<DataBinding::StateElementBase>> WeaponGrades;
  Ref<VibrationFeedbackComponent> VibrationFeedback;

  void SetGrade(int availableIndex) const;
  static void DeclareFields(Framework::Fields<WeaponGradesUIView> fields);
};

// The button gives way to a bar, which fills once.
class WeaponUpgradeSwitchUIView : public UIView {
 public:
  void SetUpgrading();
  void SetDone();
  bool IsCurrentProcess() const { return _progress > 0; }

  void Update() override;
  void OnDisabled() override { _progress = 0; }
  static void DeclareFields(Framework::Fields<WeaponUpgradeSwitchUIView> fields);

 private:
  Ref<DataBinding::StateElementBase> _upgradeSwitchState;  // 1 is done
  Ref<Engine::Image> _doneProgressBar;
  float _doneAnimationDuration = 1;
  float _progress = 0;  // the seconds that are left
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

  void InitPresenters(const Shared::BuilderDescription& builder);
  // At its final grade the bar begins to fill, and the screen can't be closed any more.
  void FillView(const Shared::BuildingData& weapon, const BuildingView& look);
  void SetCloseButtonActive(bool isActive);

  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HandleBackButton() override;
  // While the bar fills.
  bool IsCurrentProcess() const override { return View() && View()->UpgradeSwitchUIView->IsCurrentProcess(); }
  void SpeedUp() override {}

 private:
  void OnActivateState(CancellationToken) override { ShowView(false); }
  void OnDeactivate() override { HideView(false); }
  void OnSetView() override;
  void Subscribe() override;

  Shared::IUser& _user;
  BuilderProgressUIPresenter& _progress;
  PriceContainerUIPresenter& _price;
};

}  // namespace Zendrik::Game
