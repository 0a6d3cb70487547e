#pragma once

#include <memory>
#include <vector>

#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

// A view binds the component of a screen to a reactive view model. Whoever makes it binds it: a factory
// (ViewFactory.h), the view it is a part of (AddView), or MakeView.
//
//   class GiftView : public BlurView<GiftViewModel, GiftUIComponent> {
//    public:
//     using BlurView::BlurView;
//     void BindViewModel() override {
//       Follow(ViewModel().Amount, Instance().Amount);
//       OnClick(Instance().Close, [this] { ViewModel().Close(); });
//       AddView<TimerView>(ViewModel().Timer, *Instance().Timer);
//
// What it binds holds until it is disposed, which it also is when its component or its view model goes.
namespace Zendrik::Game {

template <class TView, class... Arguments>
std::unique_ptr<TView> MakeView(Arguments&&... arguments) {
  auto view = std::make_unique<TView>(std::forward<Arguments>(arguments)...);
  view->Bind();
  return view;
}

class ViewBase : protected Bindings {
 public:
  // Takes the instance with it if a factory made that.
  virtual ~ViewBase();

  // Nothing happens without an instance, or a second time.
  void Bind();
  // Unbinds, and leaves the instance.
  virtual void Dispose();
  // Unbinds, and destroys the instance.
  virtual void Destroy();

  // Null once the instance is gone.
  Engine::Object* Root() const { return _instance ? &_instance->Owner() : nullptr; }
  bool IsDisposed() const { return _viewModel == nullptr; }

 protected:
  ViewBase(ViewModelBase& viewModel, Engine::Component& instance);

  virtual void BindViewModel() = 0;
  virtual void UnbindViewModel() {}

  // A view of a part, bound at once; it goes when this one is unbound.
  template <class TView, class... Arguments>
  TView& AddView(Arguments&&... arguments) {
    return static_cast<TView&>(AdoptPart(new TView(std::forward<Arguments>(arguments)...)));
  }
  void DeactivateViewModel() { AnyViewModel().Close(); }
  // Cancelled when the view is disposed.
  const Framework::CancellationToken& LifeTimeToken() const { return _lifeTime.Token(); }

  // Throws once the view is disposed.
  ViewModelBase& AnyViewModel() const;
  Engine::Component& AnyInstance() const { return *_instance; }
  virtual void OnViewModelDestroyed() { Detach(false); }
  void DestroyInstance();

 private:
  friend class ViewFactoryBase;

  ViewBase& AdoptPart(ViewBase* part);
  void Detach(bool callsHooks);

  ViewModelBase* _viewModel;
  Ref<Engine::Component> _instance;
  std::vector<std::unique_ptr<ViewBase>> _parts;
  Framework::CancellationSource _lifeTime;
  bool _isBound = false;
  bool _ownsInstance = false;
};

// Switches its instance on and off as the view model is shown and hidden, and destroys it when that is disposed.
class ActivationViewBase : public ViewBase {
 protected:
  ActivationViewBase(ViewModelBase& viewModel, Engine::Component& instance);

  virtual void Activate();
  virtual void Deactivate();
  void FollowBackground(const BlurDemand& demand, UIWindowComponent& window);

 private:
  void OnViewModelDestroyed() override;
};

template <class Base, class TViewModel, class TComponent>
class TypedView : public Base {
 public:
  TypedView(TViewModel& viewModel, TComponent& instance) : Base(viewModel, instance) {}

  TViewModel& ViewModel() const { return static_cast<TViewModel&>(this->AnyViewModel()); }
  TComponent& Instance() const { return static_cast<TComponent&>(this->AnyInstance()); }
};

template <class TViewModel, class TComponent>
struct View : TypedView<ViewBase, TViewModel, TComponent> {
  View(TViewModel& viewModel, TComponent& instance) : View::TypedView(viewModel, instance) {}
};

template <class TViewModel, class TComponent>
struct ActivationView : TypedView<ActivationViewBase, TViewModel, TComponent> {
  ActivationView(TViewModel& viewModel, TComponent& instance) : ActivationView::TypedView(viewModel, instance) {}
};

// For a view model that is a BlurDemand and a UIWindowComponent, whose background it shows when the blur asks for it.
template <class TViewModel, class TComponent>
struct BlurView : ActivationView<TViewModel, TComponent> {
  BlurView(TViewModel& viewModel, TComponent& instance) : BlurView::ActivationView(viewModel, instance) {
    this->FollowBackground(viewModel, instance);
  }
};

}  // namespace Zendrik::Game
