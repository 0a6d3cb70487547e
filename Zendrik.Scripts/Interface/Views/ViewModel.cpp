#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

ViewModelBase::~ViewModelBase() {
  _destroyed.Raise();
}

// Derived classes may have to wait first, for example until the game is blurred.
Awaiter<> ViewModelBase::Activate() {
  ScreenContext::CallSound(AudioContainerKey, /*isShow=*/true);
  CallShow.Call();
  _isShown.SetValue(true);
  return Framework::ToAsync();
}

Awaiter<> ViewModelBase::Deactivate() {
  if (_isShown.Value()) {
    ScreenContext::CallSound(AudioContainerKey, /*isShow=*/false);
    CallHide.Call();  // tells the view to hide itself
    _isShown.SetValue(false);
  }
  return Framework::ToAsync();
}

void ViewModelBase::Dispose() {
  if (_isShown.Value()) CallHide.Call();
  _isShown.SetValue(false);
  CallDispose.Call();
  ClearBindings();
}

// No widgets, which are panels over the HUD, come up until the screen is hidden.
Awaiter<> BlockerViewModelBase::Activate() {
  _widgetsBlock.Raise();
  return ViewModelBase::Activate();
}

Awaiter<> BlockerViewModelBase::Deactivate() {
  _widgetsBlock.Lower();
  return ViewModelBase::Deactivate();
}

void BlockerViewModelBase::Dispose() {
  _widgetsBlock.Lower();
  ViewModelBase::Dispose();
}

Awaiter<> BackButtonViewModelBase::Activate() {
  ListenToBackButton(HideOnBackButton());
  return BlockerViewModelBase::Activate();
}

Awaiter<> BackButtonViewModelBase::Deactivate() {
  ListenToBackButton(false);
  return BlockerViewModelBase::Deactivate();
}

void BackButtonViewModelBase::Dispose() {
  ListenToBackButton(false);
  BlockerViewModelBase::Dispose();
}

void BackButtonViewModelBase::HandleBackButton() {
  if (HideOnBackButton()) HandleBackButtonInternal();
}

BlurViewModelBase::BlurViewModelBase(BlurController& blur) : BlockerViewModelBase(blur.Feedback()), BlurDemand(blur) {}

Awaiter<> BlurViewModelBase::Activate() {
  ListenToBackButton(true);
  const bool isBlurred = co_await DemandBlur();
  if (isBlurred) co_await BlockerViewModelBase::Activate();  // false if the screen was hidden meanwhile
}

Awaiter<> BlurViewModelBase::Deactivate() {
  ListenToBackButton(false);
  WithdrawBlur();
  return BlockerViewModelBase::Deactivate();
}

void BlurViewModelBase::Dispose() {
  ListenToBackButton(false);
  BlockerViewModelBase::Dispose();
  WithdrawBlur();
}

}  // namespace Zendrik::Game
