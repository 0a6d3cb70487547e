#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/UIView.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"

// A presenter drives one UIView, which it is handed (SetView) or loads itself (SingletonUIPresenter.h).
//
//   class PriceUIPresenter : public UIViewPresenter<PriceUIView> {
//     void Subscribe() override { OnClick(View()->Buy, [this] { Buy(); }); }
//
// What it binds (Keep, Follow, OnClick, StartTask) holds until the hide, so there is seldom an Unsubscribe to write;
// what is to last longer is bound through UntilDisposed(). Its member coroutines end with it. Destroying a presenter
// tidies up as Dispose does, without calling the hooks.
namespace Zendrik::Game {

class UIViewPresenterBase : public IDisposable, public IBackButtonHandler, protected Bindings {
 public:
  ~UIViewPresenterBase() override;

  // Fails without a view.
  virtual void ShowView(bool useAnimation = true, Completion completion = {});
  virtual void HideView(bool useAnimation = true, Completion completion = {});
  void CloseUI() { HideView(true); }
  void HandleBackButton() override {
    if (HideOnBackButton()) CloseUI();
  }
  // Destroys the view and disposes the children. A second call does nothing.
  void Dispose() final;

  void SetView(const Ref<UIView>& view);
  void SetAudioContainerKey(std::string key) { _audioContainerKey = std::move(key); }
  bool HasViewInstance() const { return static_cast<bool>(_view); }
  UIView* AnyView() const { return _view.Get(); }

  const Tools::Property<bool>& ViewIsShowed() const { return _viewIsShowed; }
  const Tools::Property<bool>& Disposed() const { return _disposed; }

 protected:
  UIViewPresenterBase();

  virtual bool HideOnBackButton() const { return false; }
  // Whether the back key is its own while it is shown, so that nothing closes behind it.
  virtual bool TakesBackButton() const { return HideOnBackButton(); }
  virtual void OnSetView() {}
  // After the view was shown, and before it is hidden or destroyed.
  virtual void Subscribe() {}
  virtual void Unsubscribe() {}
  // An override ends with this one.
  virtual void OnDispose();

  Bindings& UntilDisposed() { return _untilDisposed; }

  // Children are disposed and destroyed with this presenter.
  template <class T>
  T& BindChild(std::unique_ptr<T> child) {
    return static_cast<T&>(*_children.emplace_back(std::move(child)));
  }
  // Hands it back; null when it is no child.
  std::unique_ptr<UIViewPresenterBase> UnbindChild(UIViewPresenterBase& child);
  template <class T>
  std::vector<T*> GetChilds() const {
    std::vector<T*> found;
    for (const auto& child : _children) {
      if (auto* const typed = dynamic_cast<T*>(child.get())) found.push_back(typed);
    }
    return found;
  }

  // For a value without an event: it is read at every tick until the presenter is disposed, and reported when it
  // differs from the reading before.
  template <class Read, class OnChange>
  void BuildObserver(Read value, OnChange onChange) {
    Poll([value, onChange, current = value()]() mutable {
      if (auto read = value(); read != current) onChange(current = std::move(read));
    });
  }

  [[noreturn]] void ThrowNoView() const;
  // Undoes Subscribe, if that has run.
  void EndSubscriptions();

 private:
  void Poll(std::function<void()> poll);
  void SetBlocksPopups(bool blocks);

  Tools::Property<bool> _disposed, _viewIsShowed;
  Ref<UIView> _view;
  std::optional<std::string> _audioContainerKey;
  std::vector<std::unique_ptr<UIViewPresenterBase>> _children;
  Bindings _untilDisposed;
  unsigned _changes = 0;  // counts shows and hides, so that each notices one that its completion has made
  bool _isSubscribed = false;
  bool _isDisposing = false;
};
using IUIPresenter = UIViewPresenterBase;

template <class Base, class TView>
class TypedPresenter : public Base {
 public:
  using Base::Base;

  // Absent without a view, or with one of another class.
  Ref<TView> View() const { return dynamic_cast<TView*>(this->AnyView()); }
};

template <class TView>
struct UIViewPresenter : TypedPresenter<UIViewPresenterBase, TView> {};

}  // namespace Zendrik::Game
