#pragma once

#include <optional>
#include <string>
#include <utility>

#include "Orvane.Framework/Results/Unit.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

// A reactive view model holds what a screen shows as properties, and never touches the engine; its view (View.h)
// follows it. The model is a value, a reference (ViewModel<IUser&>) or nothing (ViewModel<>).
//
//   class GiftViewModel : public BlurViewModel<> {
//    public:
//     GiftViewModel(BlurController& blur, IUser& user) : BlurViewModel(blur), _user(user) {}
//     Property<std::string> Amount;
//
// What it binds (Keep, Follow, StartTask) holds until it is disposed, and its member coroutines end with it. Destroying
// it takes its views with it, without calling any of their hooks.
namespace Zendrik::Game {

using Framework::Unit;
using Tools::Property;
using Tools::Trigger;
using Tools::Trigger1;

class ViewModelBase : public IDisposable, protected Bindings {
 public:
  ~ViewModelBase() override;

  // Shows it, also when it is shown already.
  virtual Awaiter<> Activate();
  virtual Awaiter<> Deactivate();
  void Dispose() override;
  // The same for those who do not wait.
  void Open() { Forget(Activate()); }
  void Close() { Forget(Deactivate()); }

  const Property<bool>& IsShown() const { return _isShown; }
  // True while a view is bound to it.
  Property<bool> IsAttached;
  // Of its sounds; the factory sets it from the row.
  std::optional<std::string> AudioContainerKey;

  Trigger CallShow, CallHide, CallDispose;

 private:
  friend class ViewBase;
  friend class ViewFactoryBase;

  Framework::Event<> _destroyed;
  Property<bool> _isShown;
};

// Holds the widgets of the HUD back while it is shown.
class BlockerViewModelBase : public ViewModelBase {
 public:
  explicit BlockerViewModelBase(IUIFeedbackContext& feedback) : _block(feedback) {}

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Dispose() override;

 protected:
  IUIFeedbackContext& Feedback() const { return _block.Feedback(); }

 private:
  WidgetsBlock _block;
};

// A blocker that the back key closes.
class BackButtonViewModelBase : public BlockerViewModelBase, public IBackButtonHandler {
 public:
  using BlockerViewModelBase::BlockerViewModelBase;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Dispose() override;
  void HandleBackButton() final;

 protected:
  virtual bool HideOnBackButton() const { return true; }
  virtual void HandleBackButtonInternal() { Close(); }
};

// A blocker over the blurred game. It is shown once the blur is there; if it is deactivated before, its activation ends
// without showing it. The back key is its own meanwhile, so that nothing closes behind it.
class BlurViewModelBase : public BlockerViewModelBase, public BlurDemand, public IBackButtonHandler {
 public:
  explicit BlurViewModelBase(BlurController& blur);

  void HandleBackButton() override {}

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Dispose() override;
};

// Gives one of the bases above its model.
template <class Base, class TModel>
class WithModel : public Base {
 public:
  template <class... Services>
  explicit WithModel(TModel model, Services&... services) : Base(services...), _model(std::forward<TModel>(model)) {}

  TModel& Model() { return _model; }
  const TModel& Model() const { return _model; }

 private:
  TModel _model;
};

template <class TModel = Unit>
struct ViewModel : WithModel<ViewModelBase, TModel> {
  explicit ViewModel(TModel model) : ViewModel::WithModel(std::forward<TModel>(model)) {}
};
template <class TModel = Unit>
struct BlockerViewModel : WithModel<BlockerViewModelBase, TModel> {
  BlockerViewModel(TModel model, IUIFeedbackContext& feedback)
      : BlockerViewModel::WithModel(std::forward<TModel>(model), feedback) {}
};
template <class TModel = Unit>
struct BackButtonViewModel : WithModel<BackButtonViewModelBase, TModel> {
  BackButtonViewModel(TModel model, IUIFeedbackContext& feedback)
      : BackButtonViewModel::WithModel(std::forward<TModel>(model), feedback) {}
};
template <class TModel = Unit>
struct BlurViewModel : WithModel<BlurViewModelBase, TModel> {
  BlurViewModel(TModel model, BlurController& blur) : BlurViewModel::WithModel(std::forward<TModel>(model), blur) {}
};

template <>
struct ViewModel<Unit> : ViewModelBase {};
template <>
struct BlockerViewModel<Unit> : BlockerViewModelBase {
  explicit BlockerViewModel(IUIFeedbackContext& feedback) : BlockerViewModelBase(feedback) {}
};
template <>
struct BackButtonViewModel<Unit> : BackButtonViewModelBase {
  explicit BackButtonViewModel(IUIFeedbackContext& feedback) : BackButtonViewModelBase(feedback) {}
};
template <>
struct BlurViewModel<Unit> : BlurViewModelBase {
  explicit BlurViewModel(BlurController& blur) : BlurViewModelBase(blur) {}
};

}  // namespace Zendrik::Game
