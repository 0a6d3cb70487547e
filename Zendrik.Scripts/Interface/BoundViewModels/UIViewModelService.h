#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/LiveScreens.h"

namespace Zendrik::Game {

// Finds the singleton view models by their classes. Those who can should rather be handed the view model itself.
class UIViewModelService : public LiveScreens<SingletonViewModelBase> {
 public:
  // Null without one.
  template <class T>
  T* Get() const {
    return TryGet<T>();
  }
  // Releases its view, and finds it no more.
  void Destroy(SingletonViewModelBase& viewModel) {
    viewModel.ReleaseInstanceIfRequired();
    Unregister(viewModel);
  }
};
using IUIViewModelService = UIViewModelService;

}  // namespace Zendrik::Game
