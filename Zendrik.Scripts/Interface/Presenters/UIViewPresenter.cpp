#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

#include <algorithm>

#include "Engine/Objects/World.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/Presenters/ViewObserverController.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

UIViewPresenterBase::UIViewPresenterBase() = default;

UIViewPresenterBase::~UIViewPresenterBase() {
  SetBlocksPopups(false);
  if (!_view) return;
  // It would be drawn once more. What it raises as it goes would reach a presenter that is half gone.
  ClearBindings();
  _untilDisposed.ClearBindings();
  _view->Owner().SetActive(false);
  Destroy(_view->Owner());
}

void UIViewPresenterBase::ShowView(bool useAnimation, Completion completion) {
  if (!_view) ThrowNoView();
  const unsigned change = ++_changes;
  ListenToBackButton(TakesBackButton());
  SetBlocksPopups(dynamic_cast<IAvailableForPopupView*>(this) == nullptr);
  if (_isSubscribed) EndSubscriptions();
  _viewIsShowed.SetValue(true);
  ScreenContext::CallSound(_audioContainerKey, true);
  if (change != _changes) return;
  _view->Show(useAnimation, std::move(completion));
  if (change != _changes) return;
  _isSubscribed = true;
  Subscribe();
}

void UIViewPresenterBase::HideView(bool useAnimation, Completion completion) {
  const unsigned change = ++_changes;
  if (_viewIsShowed.Value()) {
    ListenToBackButton(false);
    SetBlocksPopups(false);
    ScreenContext::CallSound(_audioContainerKey, false);
  }
  EndSubscriptions();
  // A completion that comes at once waits until the presenter counts as hidden: it may well show it again.
  struct Hiding {
    Completion Then;
    bool IsOver = false;
    bool IsInCall = true;
  };
  const auto hiding = std::make_shared<Hiding>(std::move(completion), !_view);
  const auto complete = [hiding] {
    hiding->IsOver = true;
    if (!hiding->IsInCall) hiding->Then();
  };
  if (_view) _view->Hide(useAnimation, hiding->Then ? Completion(complete) : Completion());
  hiding->IsInCall = false;
  if (change == _changes) _viewIsShowed.SetValue(false);
  if (hiding->IsOver && hiding->Then) hiding->Then();
}

void UIViewPresenterBase::Dispose() {
  if (!std::exchange(_isDisposing, true)) OnDispose();
}

void UIViewPresenterBase::OnDispose() {
  ++_changes;
  ListenToBackButton(false);
  SetBlocksPopups(false);
  EndSubscriptions();
  _untilDisposed.ClearBindings();
  if (_view) _view->Owner().SetActive(false);
  // Before the view goes, in which theirs may lie. They stay in memory: this may run inside a handler of theirs.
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
  if (std::exchange(_isSubscribed, false) && _view) Unsubscribe();
  ClearBindings();
}

void UIViewPresenterBase::Poll(std::function<void()> poll) {
  _untilDisposed.Listen(ViewObserverController::Polled(), std::move(poll));
}

void UIViewPresenterBase::SetBlocksPopups(bool blocks) {
  ScreenContext* const context = ScreenContext::TryCurrent();
  if (!context) return;
  blocks ? context->Popups.AddBlocker(this, typeid(*this)) : context->Popups.RemoveBlocker(this);
}

}  // namespace Zendrik::Game
