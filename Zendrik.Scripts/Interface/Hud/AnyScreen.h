#pragma once

#include <variant>

#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

namespace Zendrik::Game {

class BindingViewModel;
class UIViewPresenterBase;
class ViewModelBase;

// A screen of whichever generation, for those who put screens away and bring them back. One that has been disposed or
// destroyed is left alone.
class AnyScreen {
 public:
  AnyScreen(UIViewPresenterBase& presenter);
  AnyScreen(BindingViewModel& viewModel);
  AnyScreen(ViewModelBase& viewModel);

  bool IsGone() const;
  // Or about to be.
  bool IsShown() const;
  // Only a bound view model can be animated.
  void SetShown(bool isShown, bool isAnimated = false) const;

  bool operator==(const AnyScreen&) const = default;

 private:
  template <class T>
  T* As() const;

  std::variant<ServiceRef<UIViewPresenterBase>, ServiceRef<BindingViewModel>, ServiceRef<ViewModelBase>> _screen;
};

}  // namespace Zendrik::Game
