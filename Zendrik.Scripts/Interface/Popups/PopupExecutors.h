#pragma once

#include <functional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

// Popups for the queue of the PopupManager: one kind shows a screen, and another kind runs any coroutine. The popup of
// a screen ends when the screen is hidden, and also if it couldn't be shown or was destroyed. `onShown`, `preShowEvent`
// and `postShowEvent` may be empty.
namespace Zendrik::Game {

class BindingViewModel;
class SingletonUIPresenterBase;

class SimpleViewModelPopupExecutor : public BasePopupExecutor {
 public:
  SimpleViewModelPopupExecutor(BindingViewModel& viewModel, std::function<void()> onShown, int sortIndex,
                               PopupTriggerEvent triggerEvent, bool overLocked);

 protected:
  Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) override;

 private:
  ServiceRef<BindingViewModel> _viewModel;
  std::function<void()> _onShown;
};

// Offers energy for sale to a player who has too little for the next roll.
class EnergySituationalPackPopupExecutor : public SimpleViewModelPopupExecutor {
 public:
  EnergySituationalPackPopupExecutor(Shared::IUser& user, BindingViewModel& viewModel, std::function<void()> onShown,
                                     int sortIndex, PopupTriggerEvent triggerEvent, bool overLocked)
      : SimpleViewModelPopupExecutor(viewModel, std::move(onShown), sortIndex, triggerEvent, overLocked), _user(user) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) override;

  Shared::IUser& _user;
};

class SimplePresenterPopupExecutor : public BasePopupExecutor {
 public:
  SimplePresenterPopupExecutor(SingletonUIPresenterBase& presenter, bool useAnimation,
                               std::function<void()> preShowEvent, std::function<void()> postShowEvent, int sortIndex,
                               PopupTriggerEvent triggerEvent, bool overLocked);

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) override;

  ServiceRef<SingletonUIPresenterBase> _presenter;
  bool _useAnimation;
  std::function<void()> _preShowEvent, _postShowEvent;
};

class SimpleTaskExecutor : public BasePopupExecutor {
 public:
  using TaskFactory = std::function<Awaiter<>(PopupTriggerEvent)>;

  SimpleTaskExecutor(TaskFactory taskFactory, int sortIndex, PopupTriggerEvent triggerEvent, bool overLocked)
      : BasePopupExecutor(sortIndex, triggerEvent, overLocked), _taskFactory(std::move(taskFactory)) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) override { return _taskFactory(triggerEvent); }

  TaskFactory _taskFactory;
};

}  // namespace Zendrik::Game
