#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

#include <algorithm>

#include "Engine/Objects/World.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/Presenters/ViewObserverController.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

UIViewPresenterBase::UIViewPresenterBase() = default;

UIViewPresenterBase::~UIViewPresenterBase() {
  SetBlocksPopups(false);  // a presenter that is destroyed while it is shown must not keep popups away for ever
  if (!_view) return;

  // When the view is switched off, its components may raise events. The handlers are mostly in the derived class, which
  // is destroyed already.
  ClearBindings();
  _untilDisposed.ClearBindings();

  // Destroy takes effect only at the end of the frame, so the view is switched off, or it would still be drawn.
  _view->Owner().SetActive(false);
  Destroy(_view->Owner());
}

void UIViewPresenterBase::ShowView(bool useAnimation, Completion completion) {
  if (!_view) ThrowNoView();

  // Some steps below call other code. If that hides the presenter again, _changes rises, and this function must stop.
  const auto wasCalledAgain = [this, change = ++_changes] { return change != _changes; };
  ListenToBackButton(TakesBackButton());

  const bool isPartOfHud = dynamic_cast<IAvailableForPopupView*>(this) != nullptr;
  SetBlocksPopups(!isPartOfHud);

  // If the presenter was already shown, its subscriptions end here, and Subscribe makes new ones below.
  if (_isSubscribed) EndSubscriptions();

  _viewIsShowed.SetValue(true);  // calls the listeners of ViewIsShowed
  ScreenContext::CallSound(_audioContainerKey, /*isShow=*/true);
  if (wasCalledAgain()) return;
  _view->Show(useAnimation, std::move(completion));  // may call the completion
  if (wasCalledAgain()) return;

  _isSubscribed = true;
  Subscribe();
}

void UIViewPresenterBase::HideView(bool useAnimation, Completion completion) {
  // Switching the view off, in StartToHide, may call other code. If that shows the presenter again, _changes rises, and
  // ViewIsShowed stays true.
  const auto wasCalledAgain = [this, change = ++_changes] { return change != _changes; };
  if (_viewIsShowed.Value()) {
    ListenToBackButton(false);
    SetBlocksPopups(false);
    ScreenContext::CallSound(_audioContainerKey, /*isShow=*/false);
  }
  EndSubscriptions();

  // If the view plays an animation first, it calls the completion itself at the end, and `callNow` is empty.
  const Completion callNow = StartToHide(useAnimation, std::move(completion));
  if (!wasCalledAgain()) _viewIsShowed.SetValue(false);
  if (callNow) callNow();  // comes last, because it may show the presenter again
}

// Calls the completion at the end of the view's animation. Without an animation, returns it, and HideView calls it as
// its last step: it may show the presenter again, and no later step must undo this.
Completion UIViewPresenterBase::StartToHide(bool useAnimation, Completion completion) {
  if (!_view) return completion;
  if (!completion) {
    _view->Hide(useAnimation);
    return {};
  }

  // The view calls the function below when it is hidden. If this happens before _view->Hide has returned, there was no
  // animation to wait for.
  struct Progress {
    bool HasHideReturned = false;
    bool IsHiddenAtOnce = false;
  };
  const auto progress = std::make_shared<Progress>();
  _view->Hide(useAnimation, [progress, completion] {
    if (progress->HasHideReturned) {
      completion();
    } else {
      progress->IsHiddenAtOnce = true;
    }
  });
  progress->HasHideReturned = true;
  return progress->IsHiddenAtOnce ? completion : Completion();
}

void UIViewPresenterBase::Dispose() {
  if (_isDisposing) return;
  _isDisposing = true;
  OnDispose();
}

void UIViewPresenterBase::OnDispose() {
  ++_changes;  // a ShowView or HideView that is still running notices this, and stops
  ListenToBackButton(false);
  SetBlocksPopups(false);
  EndSubscriptions();
  _untilDisposed.ClearBindings();
  if (_view) _view->Owner().SetActive(false);

  // The views of the children may be parts of this view, so the children come first. They are only disposed and not
  // destroyed, for one of them may be calling this function. Disposing one may add another, so don't use iterators.
  for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->Dispose();
  if (_view) Destroy(_view->Owner());

  _viewIsShowed.SetValue(false);
  _disposed.SetValue(true);
}

void UIViewPresenterBase::SetView(const Ref<UIView>& view) {
  _view = view;
  if (_view) OnSetView();
}

std::unique_ptr<UIViewPresenterBase> UIViewPresenterBase::UnbindChild(UIViewPresenterBase& child) {
  const auto found = std::ranges::find(_children, &child, &std::unique_ptr<UIViewPresenterBase>::get);
  if (found == _children.end()) return nullptr;
  std::unique_ptr<UIViewPresenterBase> unbound = std::move(*found);
  _children.erase(found);
  return unbound;
}

void UIViewPresenterBase::ThrowNoView() const {
  throw Framework::InvalidOperationError(Framework::TypeName(typeid(*this)) + " has no view to show");
}

void UIViewPresenterBase::EndSubscriptions() {
  const bool wasSubscribed = std::exchange(_isSubscribed, false);
  if (wasSubscribed && _view) Unsubscribe();
  ClearBindings();
}

void UIViewPresenterBase::Poll(std::function<void()> poll) {
  _untilDisposed.Listen(ViewObserverController::Polled(), std::move(poll));
}

void UIViewPresenterBase::SetBlocksPopups(bool blocks) {
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (!context) return;
  if (blocks) {
    context->Popups.AddBlocker(this, typeid(*this));
  } else {
    context->Popups.RemoveBlocker(this);
  }
}

}  // namespace Zendrik::Game
