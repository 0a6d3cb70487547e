#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "Zendrik.Scripts/Interface/Views/View.h"

// Makes the views of reactive screens. A factory loads the template, copies it into the right layer, and makes a view
// that joins the copy to the view model. The copy is switched off until the view model is shown:
//
//   struct GiftFactory : ViewFactory<GiftUIComponent, GiftViewModel, GiftView> {};
//   _view = co_await _factory.CreateAsync(viewModel, token);  // _factory is a GiftFactory
//
// A row in Content/Screens/ names the class of the factory, the template and the layer:
//
//   ["GiftFactory", "GiftPopup", "ForeLayer"]
//
// The items of a list are put into another screen, and not into a layer. The constructor of their factory gets the
// template, and a function that returns the object into which the items are put:
//
//   ViewFactory<GiftItemUIComponent, GiftItemViewModel, GiftItemView> _items{
//       {.AssetKey = "GiftItem", .Parent = [this] { return _list; }}};
//
// If the constructor of the view needs more than the view model and the component, override CreateView.
namespace Zendrik::Game {

struct ScreenRow;

struct ViewParentConfigData {
  std::string AssetKey;                     // if it is empty, the factory's row names the template
  std::function<Engine::Object*()> Parent;  // called when the template has been loaded
  std::string AudioContainerKey = "silent";
};

class ViewFactoryBase : public virtual Service {
 public:
  ~ViewFactoryBase() override;

  // Returns null if the token is cancelled or the view model is destroyed meanwhile. Also returns null, and logs an
  // error, if the template can't be loaded or has no fitting component.
  Awaiter<std::unique_ptr<ViewBase>> CreateAnyAsync(ViewModelBase& viewModel, Framework::CancellationToken token = {});
  virtual const std::type_info& ViewModelClass() const = 0;

 protected:
  ViewFactoryBase();
  explicit ViewFactoryBase(ViewParentConfigData config);

  virtual const std::type_info& ComponentClass() const = 0;
  // Returns null if the instance doesn't have the component.
  virtual ViewBase* CreateAnyView(ViewModelBase& viewModel, Engine::Object& instance) = 0;

 private:
  ScreenRow ChooseTemplate() const;
  std::unique_ptr<ViewBase> MakeViewOf(Engine::Object& instance, ViewModelBase& viewModel, const ScreenRow& row);

  std::optional<ViewParentConfigData> _config;  // empty if the factory's row names the template and the layer
};

template <class TComponent, class TViewModel, class TView>
class ViewFactory : public ViewFactoryBase {
 public:
  using ViewModelType = TViewModel;

  // The factory's row in Content/Screens/ names the template and the layer.
  ViewFactory() = default;
  explicit ViewFactory(ViewParentConfigData config) : ViewFactoryBase(std::move(config)) {}

  // Returns null if the view can't be made, for example because the token is cancelled.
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
    if (!component) return nullptr;
    return CreateView(static_cast<TViewModel&>(viewModel), *component).release();
  }
};

// Keeps the only view of a view model, which is made when somebody first asks for it.
class PopUpLifeCycle {
 public:
  PopUpLifeCycle(ViewFactoryBase& factory, ViewModelBase& viewModel);
  virtual ~PopUpLifeCycle();

  // Those who are still waiting for the view get a CancelledError.
  void RemovePopUp();

 protected:
  // If the view couldn't be made, the next call tries again.
  Awaiter<> EnsureView();

  ViewModelBase& _viewModel;

 private:
  Awaiter<> Create(Framework::CancellationToken token);

  ViewFactoryBase& _factory;
  std::unique_ptr<ViewBase> _view;
  std::optional<Awaiter<>> _creation;
  Framework::CancellationSource
      _stopCreation;  // cancelled by RemovePopUp, so that Create doesn't make the view any more
  Framework::Tasks _tasks;
};

// Makes the view of a popup when it is first needed, and returns the view model, which the caller then shows:
//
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
