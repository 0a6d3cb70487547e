#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

ViewModelBase::~ViewModelBase() {
  _destroyed.Raise();
}

Awaiter<> ViewModelBase::Activate() {
  ScreenContext::CallSound(AudioContainerKey, true);
  CallShow.Call();
  _isShown.SetValue(true);
  return Framework::ToAsync();
}

Awaiter<> ViewModelBase::Deactivate() {
  if (_isShown.Value()) {
    ScreenContext::CallSound(AudioContainerKey, false);
    CallHide.Call();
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

Awaiter<> BlockerViewModelBase::Activate() {
  _block.Raise();
  return ViewModelBase::Activate();
}

Awaiter<> BlockerViewModelBase::Deactivate() {
  _block.Lower();
  return ViewModelBase::Deactivate();
}

void BlockerViewModelBase::Dispose() {
  _block.Lower();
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
  if (co_await DemandBlur()) co_await BlockerViewModelBase::Activate();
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
