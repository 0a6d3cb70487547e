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

// Shows the view, and calls the completion when its animation has ended.
void UIViewPresenterBase::ShowView(bool useAnimation, Completion completion) {
  if (!_view) ThrowNoView();
  const unsigned change = ++_changes;  // _changes counts the calls of ShowView, HideView and Dispose
  ListenToBackButton(TakesBackButton());

  // While a screen is shown, no popup comes up by itself, unless the screen is only a part of the HUD.
  const bool isPartOfHud = dynamic_cast<IAvailableForPopupView*>(this) != nullptr;
  SetBlocksPopups(!isPartOfHud);

  // If the presenter was already shown, end what Subscribe has begun, for Subscribe is called again below.
  if (_isSubscribed) EndSubscriptions();

  // Somebody who listens to ViewIsShowed may hide the presenter at once, or show it again. That call has then done the
  // rest, and nothing is left to do here.
  _viewIsShowed.SetValue(true);
  ScreenContext::CallSound(_audioContainerKey, /*isShow=*/true);
  if (change != _changes) return;

  // The completion may do the same.
  _view->Show(useAnimation, std::move(completion));
  if (change != _changes) return;

  _isSubscribed = true;
  Subscribe();
}

// Hides the view, and calls the completion when its animation has ended.
void UIViewPresenterBase::HideView(bool useAnimation, Completion completion) {
  const unsigned change = ++_changes;  // _changes counts the calls of ShowView, HideView and Dispose
  if (_viewIsShowed.Value()) {
    ListenToBackButton(false);
    SetBlocksPopups(false);
    ScreenContext::CallSound(_audioContainerKey, /*isShow=*/false);
  }
  EndSubscriptions();
  const bool mustCallCompletion = StartToHide(useAnimation, completion);

  // If somebody has shown the presenter again meanwhile, _changes is higher than before, and ViewIsShowed stays true.
  if (change == _changes) _viewIsShowed.SetValue(false);

  // If the view was hidden at once, the completion hasn't been called yet. It may show the presenter again, so
  // ViewIsShowed had to become false first.
  if (mustCallCompletion && completion) completion();
}

// Tells the view to hide itself. If the view plays an animation, the completion is called at its end. If the view is
// hidden at once, returns true without calling the completion, and the caller has to call it.
bool UIViewPresenterBase::StartToHide(bool useAnimation, const Completion& completion) {
  if (!_view) return true;
  if (!completion) {
    _view->Hide(useAnimation);  // without a completion, an AnimatedUIView also switches itself off
    return false;
  }

  // The view calls the following function when it is hidden. This may happen while _view->Hide is still running, or
  // later.
  struct Progress {
    bool IsHidden = false;
    bool HasHideReturned = false;
  };
  const auto progress = std::make_shared<Progress>();
  _view->Hide(useAnimation, [progress, completion] {
    progress->IsHidden = true;
    if (progress->HasHideReturned) completion();
  });
  progress->HasHideReturned = true;
  return progress->IsHidden;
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
