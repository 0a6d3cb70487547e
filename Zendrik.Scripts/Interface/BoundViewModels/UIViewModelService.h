#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/LiveScreens.h"

namespace Zendrik::Game {

// Use this only if the view model can't be a parameter of your constructor.
class UIViewModelService : public LiveScreens<SingletonViewModelBase> {
 public:
  template <class T>
  T* Get() const {
    return TryGet<T>();
  }
  void Destroy(SingletonViewModelBase& viewModel) {
    viewModel.ReleaseInstanceIfRequired();
    Unregister(viewModel);
  }
};
using IUIViewModelService = UIViewModelService;

}  // namespace Zendrik::Game
