#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/LiveScreens.h"

namespace Zendrik::Game {

// Finds a singleton view model by its class. Use this only if the view model can't be a parameter of your constructor.
class UIViewModelService : public LiveScreens<SingletonViewModelBase> {
 public:
  // Returns the view model of the class T, or null if there is none.
  template <class T>
  T* Get() const {
    return TryGet<T>();
  }
  // Releases the view model's view. From now on, Get doesn't find the view model.
  void Destroy(SingletonViewModelBase& viewModel) {
    viewModel.ReleaseInstanceIfRequired();
    Unregister(viewModel);
  }
};
using IUIViewModelService = UIViewModelService;

}  // namespace Zendrik::Game
