#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

#include <algorithm>

#include "Engine/Objects/World.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/Presenters/ViewObserverController.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

UIViewPresenterBase::UIViewPresenterBase() = default;

// Destroys the view.
UIViewPresenterBase::~UIViewPresenterBase() {
  SetBlocksPopups(false);  // a presenter that is destroyed while it is shown must not keep popups away for ever
  if (!_view) return;

  // When the view is switched off, its components may raise events. The handlers are mostly in the derived class, which
  // is destroyed already, so they must not be called any more.
  ClearBindings();
  _untilDisposed.ClearBindings();

  // Destroy takes effect only at the end of the frame, so the view is switched off, or it would still be drawn.
  _view->Owner().SetActive(false);
  Destroy(_view->Owner());
}

// Shows the view, and calls the completion when its animation has ended. Throws an InvalidOperationError if there is no
// view.
void UIViewPresenterBase::ShowView(bool useAnimation, Completion completion) {
  if (!_view) ThrowNoView();

  // Two steps below call other code, which may hide this presenter again. Then this function must stop. It notices this
  // by _changes, which each call of ShowView, HideView and Dispose raises.
  const auto wasCalledAgain = [this, change = ++_changes] { return change != _changes; };
  ListenToBackButton(TakesBackButton());

  // While a screen is shown, no popup comes up by itself, unless the screen is only a part of the HUD.
  const bool isPartOfHud = dynamic_cast<IAvailableForPopupView*>(this) != nullptr;
  SetBlocksPopups(!isPartOfHud);

  // If the presenter was already shown, end what Subscribe has begun then, because it is called again below.
  if (_isSubscribed) EndSubscriptions();

  _viewIsShowed.SetValue(true);  // calls the listeners of ViewIsShowed
  ScreenContext::CallSound(_audioContainerKey, /*isShow=*/true);
  if (wasCalledAgain()) return;
  _view->Show(useAnimation, std::move(completion));  // may call the completion
  if (wasCalledAgain()) return;

  // Let the presenter listen to the view's buttons.
  _isSubscribed = true;
  Subscribe();
}

// Hides the view, and calls the completion when its animation has ended.
void UIViewPresenterBase::HideView(bool useAnimation, Completion completion) {
  // Returns true as soon as ShowView, HideView or Dispose is called again: each of them raises _changes.
  const auto wasCalledAgain = [this, change = ++_changes] { return change != _changes; };
  if (_viewIsShowed.Value()) {
    ListenToBackButton(false);
    SetBlocksPopups(false);
    ScreenContext::CallSound(_audioContainerKey, /*isShow=*/false);
  }
  EndSubscriptions();

  // If the view is hidden at once, `callNow` is the completion. If the view plays an animation first, it calls the
  // completion itself at the end, and `callNow` is empty.
  const Completion callNow = StartToHide(useAnimation, std::move(completion));
  if (!wasCalledAgain()) _viewIsShowed.SetValue(false);  // otherwise, somebody may have shown the presenter again
  if (callNow) callNow();                                // comes last, because it may show the presenter again
}

// Tells the view to hide itself. If the view plays an animation first, the completion is called at its end, and an
// empty function is returned. If the view is hidden at once, returns the completion instead of calling it. HideView
// then calls it as its last step, because it may show the presenter again.
Completion UIViewPresenterBase::StartToHide(bool useAnimation, Completion completion) {
  if (!_view) return completion;
  if (!completion) {
    _view->Hide(useAnimation);
    return {};
  }

  // When the view is hidden, it calls the function below. If this happens before _view->Hide has returned, the view is
  // hidden at once. If it happens later, there was an animation.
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

// Called by Dispose, after which the presenter can't be used any more. Ends everything that it does, destroys its view,
// and disposes its children.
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

// Takes a child, which is the presenter of a part of this view, away from this presenter, and gives it to the caller.
// Returns null if it isn't a child of this presenter.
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

// Called when the view is hidden. Ends what Subscribe has begun when the view was shown.
void UIViewPresenterBase::EndSubscriptions() {
  const bool wasSubscribed = std::exchange(_isSubscribed, false);
  if (wasSubscribed && _view) Unsubscribe();
  ClearBindings();
}

void UIViewPresenterBase::Poll(std::function<void()> poll) {
  _untilDisposed.Listen(ViewObserverController::Polled(), std::move(poll));
}

// Keeps popups from coming up by themselves, or lets them come up again.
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
