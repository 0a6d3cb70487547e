/*
 * Popups for the queue that bring up an existing screen, either a view model or a presenter, and
 * end when it is hidden again. BasePopupExecutor::Execute calls their ExecuteInternal, which may
 * be long after they were created, so the screen can be gone by then. In that case nothing is
 * shown, and the popup still counts as completed.
 */
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Game {

SimpleViewModelPopupExecutor::SimpleViewModelPopupExecutor(BindingViewModel& viewModel, std::function<void()> onShown,
                                                           int sortIndex, PopupTriggerEvent triggerEvent,
                                                           bool overLocked)
    : BasePopupExecutor(sortIndex, triggerEvent, overLocked), _viewModel(viewModel), _onShown(std::move(onShown)) {}

Awaiter<> SimpleViewModelPopupExecutor::ExecuteInternal(PopupTriggerEvent) {
  if (!_viewModel) co_return;  // the screen was destroyed meanwhile
  _viewModel->Show(_onShown);
  co_await _viewModel->WaitUntilHidden();
}

Awaiter<> EnergySituationalPackPopupExecutor::ExecuteInternal(PopupTriggerEvent triggerEvent) {
  // "rate" is the bet, which is also what a roll costs.
  const bool canRoll = _user.GetCounter("energy").Amount() >= _user.GetCounter("rate").Amount();
  // The counters are read when the popup is executed, not when it is created. With 5 energy and a
  // bet of 5 the player can still roll, so the popup ends without showing anything; with 4 energy
  // it is shown.
  if (canRoll) return Framework::ToAsync();
  return SimpleViewModelPopupExecutor::ExecuteInternal(triggerEvent);
}

SimplePresenterPopupExecutor::SimplePresenterPopupExecutor(SingletonUIPresenterBase& presenter, bool useAnimation,
                                                           std::function<void()> preShowEvent,
                                                           std::function<void()> postShowEvent, int sortIndex,
                                                           PopupTriggerEvent triggerEvent, bool overLocked)
    : BasePopupExecutor(sortIndex, triggerEvent, overLocked),
      _presenter(presenter),
      _useAnimation(useAnimation),
      _preShowEvent(std::move(preShowEvent)),
      _postShowEvent(std::move(postShowEvent)) {}

Awaiter<> SimplePresenterPopupExecutor::ExecuteInternal(PopupTriggerEvent) {
  if (!_presenter) co_return;  // the screen was destroyed meanwhile
  // Runs only if the screen still exists. The check is needed because calling an empty
  // std::function throws.
  if (_preShowEvent) _preShowEvent();
  _presenter->ShowView(_useAnimation, _postShowEvent);
  co_await _presenter->WaitUntilHidden();
}

}  // namespace Zendrik::Game
