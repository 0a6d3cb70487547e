#pragma once

#include <string_view>

#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/LiveScreens.h"

namespace Zendrik::Game {

// Use this only if the presenter can't be a parameter of your constructor.
class UIPresenterService : public LiveScreens<SingletonUIPresenterBase> {
 public:
  // Throws a KeyNotFoundError if there is no such presenter. TryGet returns null instead.
  template <class T>
  T& Get() const {
    return static_cast<T&>(Get(typeid(T)));
  }
  // Loads the presenter's view, without showing it.
  template <class T>
  Awaiter<T*> Instantiate(std::string_view containerName = {}) const {
    T& presenter = Get<T>();
    co_await presenter.CreateInstanceIfRequiredAsync(containerName);
    co_return &presenter;
  }
  // If the presenter is already shown, `completion` isn't called.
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
