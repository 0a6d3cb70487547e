#pragma once

#include <variant>

#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

namespace Zendrik::Game {

class BindingViewModel;
class UIViewPresenterBase;
class ViewModelBase;

// Refers to a screen of any of the three generations (Interface/Screens/ScreenRows.h), for code that hides screens and
// brings them back.
class AnyScreen {
 public:
  AnyScreen(UIViewPresenterBase& presenter);
  AnyScreen(BindingViewModel& viewModel);
  AnyScreen(ViewModelBase& viewModel);

  bool IsGone() const;   // disposed or destroyed
  bool IsShown() const;  // or is about to be shown
  // `isAnimated` has an effect only for a BindingViewModel.
  void SetShown(bool isShown, bool isAnimated = false) const;

  bool operator==(const AnyScreen&) const = default;

 private:
  template <class T>
  T* As() const;

  std::variant<ServiceRef<UIViewPresenterBase>, ServiceRef<BindingViewModel>, ServiceRef<ViewModelBase>> _screen;
};

}  // namespace Zendrik::Game
