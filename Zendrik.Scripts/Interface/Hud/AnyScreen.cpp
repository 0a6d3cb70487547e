#include "Zendrik.Scripts/Interface/Hud/AnyScreen.h"

#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

namespace Zendrik::Game {

AnyScreen::AnyScreen(UIViewPresenterBase& presenter) : _screen(ServiceRef(presenter)) {}
AnyScreen::AnyScreen(BindingViewModel& viewModel) : _screen(ServiceRef(viewModel)) {}
AnyScreen::AnyScreen(ViewModelBase& viewModel) : _screen(ServiceRef(viewModel)) {}

template <class T>
T* AnyScreen::As() const {
  const auto* const screen = std::get_if<ServiceRef<T>>(&_screen);
  return screen ? screen->Get() : nullptr;
}

bool AnyScreen::IsGone() const {
  if (const auto* presenter = As<UIViewPresenterBase>()) return presenter->Disposed().Value();
  if (const auto* bound = As<BindingViewModel>()) return bound->IsDisposed();
  return !As<ViewModelBase>();
}

bool AnyScreen::IsShown() const {
  if (const auto* presenter = As<UIViewPresenterBase>()) {
    const auto* const singleton = dynamic_cast<const SingletonUIPresenterBase*>(presenter);
    return presenter->ViewIsShowed().Value() || (singleton && singleton->IsShowPending());
  }
  if (const auto* bound = As<BindingViewModel>()) return bound->IsShowed() || bound->IsShowPending();
  const auto* const reactive = As<ViewModelBase>();
  return reactive && reactive->IsShown().Value();
}

void AnyScreen::SetShown(bool isShown, bool isAnimated) const {
  if (IsGone()) return;
  if (auto* const presenter = As<UIViewPresenterBase>()) {
    isShown ? presenter->ShowView(false) : presenter->HideView(false);
  } else if (auto* const reactive = As<ViewModelBase>()) {
    isShown ? reactive->Open() : reactive->Close();
  } else if (auto* const bound = As<BindingViewModel>(); isAnimated) {
    isShown ? bound->Show() : bound->Hide();
  } else {
    isShown ? bound->ShowInstantly() : bound->HideInstantly();
  }
}

}  // namespace Zendrik::Game
