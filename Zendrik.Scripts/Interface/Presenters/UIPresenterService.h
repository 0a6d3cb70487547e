#pragma once

#include <string_view>

#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/LiveScreens.h"

namespace Zendrik::Game {

// Finds the singleton presenters by their classes. Those who can should rather be handed the presenter itself.
class UIPresenterService : public LiveScreens<SingletonUIPresenterBase> {
 public:
  // Fails without one; see TryGet.
  template <class T>
  T& Get() const {
    return static_cast<T&>(Get(typeid(T)));
  }
  // The presenter with its view loaded, but not shown.
  template <class T>
  Awaiter<T*> Instantiate(std::string_view containerName = {}) const {
    T& presenter = Get<T>();
    co_await presenter.CreateInstanceIfRequiredAsync(containerName);
    co_return &presenter;
  }
  // One that is shown already does not complete.
  template <class T>
  T& Show(bool useAnimation = true, Completion completion = {}) const {
    SingletonUIPresenterBase& presenter = Get(typeid(T));
    if (!presenter.ViewIsShowed().Value()) presenter.ShowView(useAnimation, std::move(completion));
    return static_cast<T&>(presenter);
  }

 private:
  SingletonUIPresenterBase& Get(const std::type_info& type) const;
};
using IUIPresenterService = UIPresenterService;

}  // namespace Zendrik::Game
