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

  // Shows the view, and calls `completion` when its animation has ended. Throws an InvalidOperationError if there is no
  // view.
  virtual void ShowView(bool useAnimation = true, Completion completion = {});
  virtual void HideView(bool useAnimation = true, Completion completion = {});
  void CloseUI() { HideView(/*useAnimation=*/true); }
  void HandleBackButton() override {
    if (HideOnBackButton()) CloseUI();
  }
  // Destroys the view, and disposes the presenters that were added by BindChild. A second call does nothing.
  void Dispose() final;

  void SetView(const Ref<UIView>& view);
  // Sets the key of the sounds that are played when the presenter is shown and hidden.
  void SetAudioContainerKey(std::string key) { _audioContainerKey = std::move(key); }
  bool HasViewInstance() const { return static_cast<bool>(_view); }
  UIView* AnyView() const { return _view.Get(); }

  const Tools::Property<bool>& ViewIsShowed() const { return _viewIsShowed; }
  const Tools::Property<bool>& Disposed() const { return _disposed; }

 protected:
  UIViewPresenterBase();

  // Return true to let the back key close the screen.
  virtual bool HideOnBackButton() const { return false; }
  // Returns true if a press of the back key goes to this screen while it is shown, and not to the screens behind it. A
  // screen can take the press and yet stay open.
  virtual bool TakesBackButton() const { return HideOnBackButton(); }
  // Called when SetView has given the presenter a view. Override this to prepare the view before it is first shown.
  virtual void OnSetView() {}
  // Subscribe is called whenever the view has been shown, and Unsubscribe before it is hidden or destroyed.
  virtual void Subscribe() {}
  virtual void Unsubscribe() {}
  // Called by Dispose. If a derived class overrides OnDispose, it has to call the version of its base class at its end.
  virtual void OnDispose();

  // Bindings that stay when the presenter is hidden, and end when it is disposed.
  Bindings& UntilDisposed() { return _untilDisposed; }

  // Adds a presenter for a part of this presenter's view. Such children are disposed and destroyed together with this
  // presenter.
  template <class T>
  T& BindChild(std::unique_ptr<T> child) {
    return static_cast<T&>(*_children.emplace_back(std::move(child)));
  }
  // Takes back a presenter that was added by BindChild, and gives it to the caller. Returns null if it wasn't added to
  // this presenter.
  std::unique_ptr<UIViewPresenterBase> UnbindChild(UIViewPresenterBase& child);
  template <class T>
  std::vector<T*> GetChilds() const {
    std::vector<T*> found;
    for (const auto& child : _children) {
      if (auto* const typed = dynamic_cast<T*>(child.get())) found.push_back(typed);
    }
    return found;
  }

  // Watches a value that has no event for its changes. Calls `value` in each frame until the presenter is disposed, and
  // `onChange` whenever the result isn't the same as in the frame before.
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
  // Ends all bindings that last until the presenter is hidden. If Subscribe was called, calls Unsubscribe first.
  void EndSubscriptions();

 private:
  // Calls the function in each frame until the presenter is disposed.
  void Poll(std::function<void()> poll);
  void SetBlocksPopups(bool blocks);
  Completion StartToHide(bool useAnimation, Completion completion);

  Tools::Property<bool> _disposed, _viewIsShowed;
  Ref<UIView> _view;
  std::optional<std::string> _audioContainerKey;
  std::vector<std::unique_ptr<UIViewPresenterBase>> _children;
  Bindings _untilDisposed;
  // Counts the calls of ShowView, HideView and Dispose. While ShowView runs, for example, a listener may hide the
  // presenter again. ShowView notices this by the count, and then stops.
  unsigned _changes = 0;
  bool _isSubscribed = false;
  bool _isDisposing = false;
};
using IUIPresenter = UIViewPresenterBase;

// Lets View() return the view in its own class, such as GiftUIView. `Base` is UIViewPresenterBase or a class that
// derives from it.
template <class Base, class TView>
class TypedPresenter : public Base {
 public:
  using Base::Base;

  // Returns the view. The Ref is empty if there is no view, or if the view isn't a TView.
  Ref<TView> View() const { return dynamic_cast<TView*>(this->AnyView()); }
};

// The base of presenters for a part of another screen. That screen gives the presenter its view by SetView.
template <class TView>
struct UIViewPresenter : TypedPresenter<UIViewPresenterBase, TView> {};

}  // namespace Zendrik::Game
