#pragma once

#include <variant>

#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

namespace Zendrik::Game {

class BindingViewModel;
class UIViewPresenterBase;
class ViewModelBase;

// Refers to a screen of any of the three generations (Interface/Screens/ScreenRows.h), for code that hides screens and
// brings them back. If the screen is disposed or destroyed, nothing happens to it any more.
class AnyScreen {
 public:
  AnyScreen(UIViewPresenterBase& presenter);
  AnyScreen(BindingViewModel& viewModel);
  AnyScreen(ViewModelBase& viewModel);

  // Returns true if the screen is disposed or destroyed.
  bool IsGone() const;
  // Returns true if the screen is shown, or is about to be shown.
  bool IsShown() const;
  // Shows or hides the screen. If `isAnimated` is true, a BindingViewModel plays its animation. For the other kinds of
  // screens, `isAnimated` has no effect.
  void SetShown(bool isShown, bool isAnimated = false) const;

  bool operator==(const AnyScreen&) const = default;

 private:
  template <class T>
  T* As() const;

  std::variant<ServiceRef<UIViewPresenterBase>, ServiceRef<BindingViewModel>, ServiceRef<ViewModelBase>> _screen;
};

}  // namespace Zendrik::Game
