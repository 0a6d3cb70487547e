#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "Zendrik.Scripts/Interface/Views/View.h"

// Loads the template of a reactive screen, puts a switched-off copy in its place, makes the view and binds it.
//
//   struct GiftFactory : ViewFactory<GiftUIComponent, GiftViewModel, GiftView> {};   // by the row "GiftFactory"
//   ViewFactory<...> _items{{look.Item.Key, [this] { return Instance().List.Get(); }}};   // under a parent
//   _view = co_await _factory.CreateAsync(viewModel, token);
//
// A view that needs more than its view model and its component is made by the factory's own CreateView.
namespace Zendrik::Game {

struct ViewParentConfigData {
  std::string AssetKey;                     // empty for the template of the factory's row
  std::function<Engine::Object*()> Parent;  // asked when the template has been loaded
  std::string AudioContainerKey = "silent";
};

class ViewFactoryBase : public virtual Service {
 public:
  ~ViewFactoryBase() override;

  // Null when it was called off or has failed, which is logged. An error of the view itself reaches the caller.
  Awaiter<std::unique_ptr<ViewBase>> CreateAnyAsync(ViewModelBase& viewModel, Framework::CancellationToken token = {});
  virtual const std::type_info& ViewModelClass() const = 0;

 protected:
  ViewFactoryBase();
  explicit ViewFactoryBase(ViewParentConfigData config);

  virtual const std::type_info& ComponentClass() const = 0;
  // Null when the instance has no such component.
  virtual ViewBase* CreateAnyView(ViewModelBase& viewModel, Engine::Object& instance) = 0;

 private:
  std::optional<ViewParentConfigData> _underParent;
};

template <class TComponent, class TViewModel, class TView>
class ViewFactory : public ViewFactoryBase {
 public:
  using ViewModelType = TViewModel;

  ViewFactory() = default;
  explicit ViewFactory(ViewParentConfigData config) : ViewFactoryBase(std::move(config)) {}

  Awaiter<std::unique_ptr<TView>> CreateAsync(TViewModel& viewModel, Framework::CancellationToken token = {}) {
    std::unique_ptr<ViewBase> view = co_await CreateAnyAsync(viewModel, std::move(token));
    co_return std::unique_ptr<TView>(static_cast<TView*>(view.release()));
  }
  const std::type_info& ViewModelClass() const final { return typeid(TViewModel); }

 protected:
  virtual std::unique_ptr<TView> CreateView([[maybe_unused]] TViewModel& viewModel,
                                            [[maybe_unused]] TComponent& component) {
    if constexpr (std::is_constructible_v<TView, TViewModel&, TComponent&>) {
      return std::make_unique<TView>(viewModel, component);
    } else {
      throw Framework::NotSupportedError("This view has to be made by a CreateView of its factory.");
    }
  }

 private:
  const std::type_info& ComponentClass() const final { return typeid(TComponent); }
  ViewBase* CreateAnyView(ViewModelBase& viewModel, Engine::Object& instance) final {
    auto* const component = instance.Find<TComponent>();
    return component ? CreateView(static_cast<TViewModel&>(viewModel), *component).release() : nullptr;
  }
};

// Owns the view of a view model that lives as long as its scope: any number of callers may ask for it, and it is made
// once. Showing it is their own business.
class PopUpLifeCycle {
 public:
  PopUpLifeCycle(ViewFactoryBase& factory, ViewModelBase& viewModel);
  virtual ~PopUpLifeCycle();

  // Hides the view model and destroys the view. Those who wait for a creation are cancelled.
  void RemovePopUp();

 protected:
  // After a creation that failed, the next caller tries again.
  Awaiter<> EnsureView();

  ViewModelBase& _viewModel;

 private:
  Awaiter<> Create(Framework::CancellationToken token);

  ViewFactoryBase& _factory;
  std::unique_ptr<ViewBase> _view;
  std::optional<Awaiter<>> _creation;
  Framework::CancellationSource _removal;
  Framework::Tasks _tasks;
};

//   SingletonPopUpNViewModelLifeCycleFacade<GiftFactory> _popup{factory, viewModel};
//   (co_await _popup.CreatePopUp())->Open();
template <class TFactory>
class SingletonPopUpNViewModelLifeCycleFacade : public PopUpLifeCycle {
 public:
  using ViewModelType = typename TFactory::ViewModelType;

  SingletonPopUpNViewModelLifeCycleFacade(TFactory& factory, ViewModelType& viewModel)
      : PopUpLifeCycle(factory, viewModel) {}

  Awaiter<ViewModelType*> CreatePopUp() {
    auto* const viewModel = static_cast<ViewModelType*>(&_viewModel);
    co_await EnsureView();
    co_return viewModel;
  }
};

}  // namespace Zendrik::Game
