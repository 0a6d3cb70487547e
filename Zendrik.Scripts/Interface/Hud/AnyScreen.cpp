#include "Zendrik.Scripts/Interface/Hud/AnyScreen.h"

#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

namespace Zendrik::Game {
namespace {

void SetBoundShown(BindingViewModel& screen, bool isShown, bool isAnimated) {
  if (isShown && isAnimated) {
    screen.Show();
  } else if (isShown) {
    screen.ShowInstantly();
  } else if (isAnimated) {
    screen.Hide();
  } else {
    screen.HideInstantly();
  }
}

}  // namespace

AnyScreen::AnyScreen(UIViewPresenterBase& presenter) : _screen(ServiceRef(presenter)) {}
AnyScreen::AnyScreen(BindingViewModel& viewModel) : _screen(ServiceRef(viewModel)) {}
AnyScreen::AnyScreen(ViewModelBase& viewModel) : _screen(ServiceRef(viewModel)) {}

// T is the base class of one of the three kinds of screens. Returns null if the screen is of another kind, or
// destroyed.
template <class T>
T* AnyScreen::As() const {
  const auto* const screen = std::get_if<ServiceRef<T>>(&_screen);
  return screen ? screen->Get() : nullptr;
}

// `As` returns null if the screen is of another kind, or destroyed.
bool AnyScreen::IsGone() const {
  if (const auto* presenter = As<UIViewPresenterBase>()) return presenter->Disposed().Value();
  if (const auto* bound = As<BindingViewModel>()) return bound->IsDisposed();
  return !As<ViewModelBase>();
}

// A screen also counts as shown while it is still being loaded for that (IsShowPending).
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
  if (auto* const bound = As<BindingViewModel>()) return SetBoundShown(*bound, isShown, isAnimated);

  // For the other two kinds of screens, `isAnimated` has no effect.
  if (auto* const presenter = As<UIViewPresenterBase>()) {
    if (isShown) {
      presenter->ShowView(/*useAnimation=*/false);
    } else {
      presenter->HideView(/*useAnimation=*/false);
    }
  } else if (auto* const reactive = As<ViewModelBase>()) {
    if (isShown) {
      reactive->Open();
    } else {
      reactive->Close();
    }
  }
}

}  // namespace Zendrik::Game
