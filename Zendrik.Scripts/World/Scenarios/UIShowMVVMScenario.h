#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// Lasts until the screen has been closed. If the scenario is destroyed earlier, the screen stays open.
class UIShowMVVMScenario : public Scenario {
 public:
  UIShowMVVMScenario(ServiceRef<BindingViewModel> view, bool needWait) : Scenario(needWait), _view(std::move(view)) {}

  bool EvaluateTick() override {
    if (!_view) return true;
    if (!_isVisible) {
      _isVisible = true;
      _view->Show();
    }
    // The screen may have been destroyed meanwhile, and then isn't open either.
    const bool isOpen = _view && (_view->IsShowed() || _view->IsShowPending());
    return !isOpen;
  }
  void ForceDestroy() override { _isVisible = false; }

 private:
  ServiceRef<BindingViewModel> _view;
  bool _isVisible = false;
};

}  // namespace Zendrik::Game
