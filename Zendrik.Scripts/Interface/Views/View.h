#pragma once

#include <memory>
#include <vector>

#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

// The third generation of screens (Interface/Screens/ScreenRows.h lists all three) has two classes for each screen. The
// view model holds what the screen shows (ViewModel.h). The view joins the view model to the instance, which is a
// component on a copy of the template. In BindViewModel, the view says which value is shown where.
//
//   class GiftView : public BlurView<GiftViewModel, GiftUIComponent> {
//    public:
//     using BlurView::BlurView;
//     void BindViewModel() override {
//       Follow(ViewModel().Amount, Instance().Amount);
//       OnClick(Instance().Close, [this] { ViewModel().Close(); });
//       AddView<TimerView>(ViewModel().Timer, *Instance().Timer);
//
// BindViewModel is called by whoever makes the view: a factory (ViewFactory.h), another view whose part it is
// (AddView), or MakeView. What is bound in BindViewModel ends when the view is disposed. A view is also disposed when
// its instance or its view model is destroyed.
namespace Zendrik::Game {

// Makes a view for a component that already exists on the screen, and joins the component to the view model.
template <class TView, class... Arguments>
std::unique_ptr<TView> MakeView(Arguments&&... arguments) {
  auto view = std::make_unique<TView>(std::forward<Arguments>(arguments)...);
  view->Bind();
  return view;
}

// The base of all reactive views.
class ViewBase : protected Bindings {
 public:
  // If a ViewFactory made the instance, also destroys the instance.
  virtual ~ViewBase();

  void Bind();
  // Ends all bindings. The instance, which is the component on the screen, stays as it is.
  virtual void Dispose();
  // Also destroys the instance, together with its object.
  virtual void Destroy();

  Engine::Object* Root() const { return _instance ? &_instance->Owner() : nullptr; }
  bool IsDisposed() const { return _viewModel == nullptr; }

 protected:
  ViewBase(ViewModelBase& viewModel, Engine::Component& instance);

  // UnbindViewModel is called after all bindings have ended.
  virtual void BindViewModel() = 0;
  virtual void UnbindViewModel() {}

  // The new view is for a part of this one, and is disposed together with it.
  template <class TView, class... Arguments>
  TView& AddView(Arguments&&... arguments) {
    return static_cast<TView&>(AdoptPart(new TView(std::forward<Arguments>(arguments)...)));
  }
  void DeactivateViewModel() { AnyViewModel().Close(); }
  // This token is cancelled when the view is disposed.
  const Framework::CancellationToken& LifeTimeToken() const { return _lifeTime.Token(); }

  ViewModelBase& AnyViewModel() const;
  Engine::Component& AnyInstance() const { return *_instance; }
  virtual void OnViewModelDestroyed() { Detach(); }
  void DestroyInstance();

 private:
  friend class ViewFactoryBase;

  ViewBase& AdoptPart(ViewBase* part);
  void EndWithInstance();
  void EndBindings();
  void Detach();

  ViewModelBase* _viewModel;
  Ref<Engine::Component> _instance;
  std::vector<std::unique_ptr<ViewBase>> _parts;
  Framework::CancellationSource _lifeTime;
  bool _isBound = false;
  bool _ownsInstance = false;
};

// The base of views that are switched on and off when their view model is shown and hidden.
class ActivationViewBase : public ViewBase {
 protected:
  ActivationViewBase(ViewModelBase& viewModel, Engine::Component& instance);

  virtual void Activate();
  virtual void Deactivate();
  // Shows the window's own background whenever the blurred game can't be the background.
  void FollowBackground(const BlurDemand& demand, UIWindowComponent& window);

 private:
  void OnViewModelDestroyed() override;
};

// Lets ViewModel() and Instance() return their own classes, such as GiftViewModel and GiftUIComponent.
template <class Base, class TViewModel, class TComponent>
class TypedView : public Base {
 public:
  TypedView(TViewModel& viewModel, TComponent& instance) : Base(viewModel, instance) {}

  TViewModel& ViewModel() const { return static_cast<TViewModel&>(this->AnyViewModel()); }
  TComponent& Instance() const { return static_cast<TComponent&>(this->AnyInstance()); }
};

// A view that isn't switched on and off by its view model.
template <class TViewModel, class TComponent>
struct View : TypedView<ViewBase, TViewModel, TComponent> {
  View(TViewModel& viewModel, TComponent& instance) : View::TypedView(viewModel, instance) {}
};

// A view that is switched on and off when its view model is shown and hidden.
template <class TViewModel, class TComponent>
struct ActivationView : TypedView<ActivationViewBase, TViewModel, TComponent> {
  ActivationView(TViewModel& viewModel, TComponent& instance) : ActivationView::TypedView(viewModel, instance) {}
};

// A view whose background is the blurred game. TComponent must derive from UIWindowComponent, which has another
// background for when this isn't possible.
template <class TViewModel, class TComponent>
struct BlurView : ActivationView<TViewModel, TComponent> {
  BlurView(TViewModel& viewModel, TComponent& instance) : BlurView::ActivationView(viewModel, instance) {
    this->FollowBackground(viewModel, instance);
  }
};

}  // namespace Zendrik::Game
