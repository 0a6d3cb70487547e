#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/UIView.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"

// The second generation of screens (Interface/Screens/ScreenRows.h lists all three). A presenter shows and hides a
// view, writes values into it, and reacts to its buttons. The view is a copy of the screen's template. On its root is a
// UIView, a component that names the parts which the presenter uses. A presenter gets its view by SetView, or loads it
// itself (SingletonUIPresenter.h).
//
//   class PriceUIPresenter : public UIViewPresenter<PriceUIView> {
//     void Subscribe() override { OnClick(View()->Buy, [this] { Buy(); }); }
//
// Everything that is bound by Keep, Follow, OnClick or StartTask ends when the presenter is hidden, so Unsubscribe is
// seldom needed. Use UntilDisposed().Follow(...) for what has to last longer.
namespace Zendrik::Game {

class UIViewPresenterBase : public IDisposable, public IBackButtonHandler, protected Bindings {
 public:
  ~UIViewPresenterBase() override;

  // The view may play an animation before it calls `completion`. ShowView throws an InvalidOperationError if there is
  // no view.
  virtual void ShowView(bool useAnimation = true, Completion completion = {});
  virtual void HideView(bool useAnimation = true, Completion completion = {});
  void CloseUI() { HideView(/*useAnimation=*/true); }
  void HandleBackButton() override {
    if (HideOnBackButton()) CloseUI();
  }
  // Destroys the view, and disposes the presenters that were added by BindChild.
  void Dispose() final;

  void SetView(const Ref<UIView>& view);
  // The key names the sounds for showing and hiding the presenter.
  void SetAudioContainerKey(std::string key) { _audioContainerKey = std::move(key); }
  bool HasViewInstance() const { return static_cast<bool>(_view); }
  UIView* AnyView() const { return _view.Get(); }

  const Tools::Property<bool>& ViewIsShowed() const { return _viewIsShowed; }
  const Tools::Property<bool>& Disposed() const { return _disposed; }

 protected:
  UIViewPresenterBase();

  virtual bool HideOnBackButton() const { return false; }
  // A screen can take a press of the back key from the screens behind it, and yet stay open.
  virtual bool TakesBackButton() const { return HideOnBackButton(); }
  // Override this to prepare the view before it is first shown.
  virtual void OnSetView() {}
  // Subscribe is called whenever the view has been shown, and Unsubscribe before it is hidden or destroyed.
  virtual void Subscribe() {}
  virtual void Unsubscribe() {}
  // If a derived class overrides OnDispose, it has to call the version of its base class at its end.
  virtual void OnDispose();

  // These bindings stay when the presenter is hidden.
  Bindings& UntilDisposed() { return _untilDisposed; }

  // Children are presenters for parts of this view. They are disposed together with this presenter.
  template <class T>
  T& BindChild(std::unique_ptr<T> child) {
    return static_cast<T&>(*_children.emplace_back(std::move(child)));
  }
  std::unique_ptr<UIViewPresenterBase> UnbindChild(UIViewPresenterBase& child);
  template <class T>
  std::vector<T*> GetChilds() const {
    std::vector<T*> found;
    for (const auto& child : _children) {
      if (auto* const typed = dynamic_cast<T*>(child.get())) found.push_back(typed);
    }
    return found;
  }

  // Watches a value that has no event for its changes, until the presenter is disposed.
  template <class Read, class OnChange>
  void BuildObserver(Read value, OnChange onChange) {
    Poll([value, onChange, current = value()]() mutable {
      auto latest = value();
      if (latest == current) return;
      current = std::move(latest);
      onChange(current);
    });
  }

  [[noreturn]] void ThrowNoView() const;
  void EndSubscriptions();

 private:
  void Poll(std::function<void()> poll);
  void SetBlocksPopups(bool blocks);
  Completion StartToHide(bool useAnimation, Completion completion);

  Tools::Property<bool> _disposed, _viewIsShowed;
  Ref<UIView> _view;
  std::optional<std::string> _audioContainerKey;
  std::vector<std::unique_ptr<UIViewPresenterBase>> _children;
  Bindings _untilDisposed;
  // Counts the calls of ShowView, HideView and Dispose. By this, ShowView notices if a listener has hidden the
  // presenter again.
  unsigned _changes = 0;
  bool _isSubscribed = false;
  bool _isDisposing = false;
};
using IUIPresenter = UIViewPresenterBase;

template <class Base, class TView>
class TypedPresenter : public Base {
 public:
  using Base::Base;

  Ref<TView> View() const { return dynamic_cast<TView*>(this->AnyView()); }
};

// The base of presenters for a part of another screen, which calls SetView.
template <class TView>
struct UIViewPresenter : TypedPresenter<UIViewPresenterBase, TView> {};

}  // namespace Zendrik::Game
