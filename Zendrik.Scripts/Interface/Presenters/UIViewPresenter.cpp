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
  SetBlocksPopups(false);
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
  const unsigned change = ++_changes;
  ListenToBackButton(TakesBackButton());
  const bool isPartOfHud = dynamic_cast<IAvailableForPopupView*>(this) != nullptr;
  SetBlocksPopups(!isPartOfHud);
  if (_isSubscribed) EndSubscriptions();
  _viewIsShowed.SetValue(true);
  ScreenContext::CallSound(_audioContainerKey, /*isShow=*/true);

  // Those who were told that the presenter is shown may have hidden it again at once. The completion may do so too.
  if (change != _changes) return;
  _view->Show(useAnimation, std::move(completion));
  if (change != _changes) return;

  _isSubscribed = true;
  Subscribe();
}

// Hides the view, and calls the completion when its animation has ended.
void UIViewPresenterBase::HideView(bool useAnimation, Completion completion) {
  const unsigned change = ++_changes;
  if (_viewIsShowed.Value()) {
    ListenToBackButton(false);
    SetBlocksPopups(false);
    ScreenContext::CallSound(_audioContainerKey, /*isShow=*/false);
  }
  EndSubscriptions();

  // A view without an animation calls back before its Hide returns. The completion must not be called yet then: it may
  // show the presenter again, so ViewIsShowed has to be false before.
  struct Hiding {
    Completion Complete;
    bool IsViewHidden = false;
    bool IsHideRunning = true;  // true until _view->Hide has returned
  };
  const auto hiding = std::make_shared<Hiding>(std::move(completion));
  if (_view) {
    Completion onViewHidden;  // stays empty without a completion, for AnimatedUIView then switches itself off
    if (hiding->Complete) {
      onViewHidden = [hiding] {
        hiding->IsViewHidden = true;
        if (!hiding->IsHideRunning) hiding->Complete();
      };
    }
    _view->Hide(useAnimation, std::move(onViewHidden));
  } else {
    hiding->IsViewHidden = true;
  }
  hiding->IsHideRunning = false;

  // If _changes differs, the presenter has been shown again meanwhile.
  if (change == _changes) _viewIsShowed.SetValue(false);
  if (hiding->IsViewHidden && hiding->Complete) hiding->Complete();
}

void UIViewPresenterBase::Dispose() {
  if (_isDisposing) return;
  _isDisposing = true;
  OnDispose();
}

// Ends everything that the presenter does, and destroys its view and its children.
void UIViewPresenterBase::OnDispose() {
  ++_changes;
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

// Removes a child, and gives it to the caller. Returns null if it isn't a child of this presenter.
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
