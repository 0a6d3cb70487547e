#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// Shows a screen, and lasts until this has been closed. If the scenario is destroyed earlier, the screen stays open.
class UIShowMVVMScenario : public Scenario {
 public:
  UIShowMVVMScenario(ServiceRef<BindingViewModel> view, bool needWait) : Scenario(needWait), _view(std::move(view)) {}

  bool EvaluateTick() override {
    if (_view && !std::exchange(_isVisible, true)) _view->Show();
    return !_view || !(_view->IsShowed() || _view->IsShowPending());
  }
  void ForceDestroy() override { _isVisible = false; }

 private:
  ServiceRef<BindingViewModel> _view;
  bool _isVisible = false;
};

}  // namespace Zendrik::Game
