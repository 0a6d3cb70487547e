#pragma once

#include <optional>
#include <string>
#include <utility>

#include "Orvane.Framework/Results/Unit.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

// A screen of the third generation has a reactive view model (Interface/Screens/ScreenRows.h lists all three
// generations). The view model holds what the screen shows, as properties. It never uses the objects and components on
// the screen. That is done by its view (View.h), which listens to the properties.
//
// A view model can have a model: a value or a reference from which it takes what it shows. ViewModel<IUser&> gets it in
// its constructor, and returns it from Model(). ViewModel<> has none.
//
//   class GiftViewModel : public BlurViewModel<> {
//    public:
//     GiftViewModel(BlurController& blur, IUser& user) : BlurViewModel(blur), _user(user) {}
//     Property<std::string> Amount;
//
// Everything that was bound by Keep, Follow or StartTask ends when the view model is disposed. Coroutines that are
// members of the view model end only when it is destroyed.
namespace Zendrik::Game {

using Framework::Unit;
using Tools::Property;
using Tools::Trigger;
using Tools::Trigger1;

class ViewModelBase : public IDisposable, protected Bindings {
 public:
  ~ViewModelBase() override;

  // Activate shows the screen, and Deactivate hides it.
  virtual Awaiter<> Activate();
  virtual Awaiter<> Deactivate();
  void Dispose() override;
  // Open and Close are for callers who don't wait.
  void Open() { Forget(Activate()); }
  void Close() { Forget(Deactivate()); }

  const Property<bool>& IsShown() const { return _isShown; }
  Property<bool> IsAttached;  // this view model has a view
  // Names the sounds that are played when the screen is shown and hidden.
  std::optional<std::string> AudioContainerKey;

  // The view listens to these triggers.
  Trigger CallShow, CallHide, CallDispose;

 private:
  friend class ViewBase;
  friend class ViewFactoryBase;

  Framework::Event<> _destroyed;
  Property<bool> _isShown;
};

// While a blocking screen is shown, no widget appears on the board.
class BlockerViewModelBase : public ViewModelBase {
 public:
  explicit BlockerViewModelBase(IUIFeedbackContext& feedback) : _widgetsBlock(feedback) {}

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Dispose() override;

 protected:
  IUIFeedbackContext& Feedback() const { return _widgetsBlock.Feedback(); }

 private:
  WidgetsBlock _widgetsBlock;
};

class BackButtonViewModelBase : public BlockerViewModelBase, public IBackButtonHandler {
 public:
  using BlockerViewModelBase::BlockerViewModelBase;

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Dispose() override;
  void HandleBackButton() final;

 protected:
  // If this is false, the back key goes to the screen behind this one.
  virtual bool HideOnBackButton() const { return true; }
  virtual void HandleBackButtonInternal() { Close(); }
};

// A blurred screen has the blurred game as its background. By default, it takes each press of the back key and does
// nothing, so that the key doesn't close a screen behind this one.
class BlurViewModelBase : public BlockerViewModelBase, public BlurDemand, public IBackButtonHandler {
 public:
  explicit BlurViewModelBase(BlurController& blur);

  void HandleBackButton() override {}

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Dispose() override;
};

// `Base` is one of the classes above, such as BlurViewModelBase.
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

// Features derive their view models from one of these four classes. TModel is the class of the data from which the view
// model takes what it shows, and can be left out.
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

// These are the same four classes without a model.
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
