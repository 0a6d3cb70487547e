#pragma once

#include <functional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

// The popup of a screen is finished when the screen is neither shown nor about to be, whatever became of its show; that
// of a screen which has gone meanwhile is finished at once. The calls may be empty.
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

// Shows nothing if by its turn the energy pays for a roll again.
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
