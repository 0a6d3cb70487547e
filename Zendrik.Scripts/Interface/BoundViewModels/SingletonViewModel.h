#pragma once

#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

// Bound view models that exist once, as services of a scope: popups and other screens, and the parts of the HUD. The
// view is put on the layer that the screen's row names. By default, the back key hides the screen. Derive from
// SingletonViewModel, BlockerSingletonViewModel or BlurSingletonViewModel, at the end of this file:
//
//   class GiftViewModel : public BlurSingletonViewModel<GiftModel> {
//    public:
//     GiftViewModel(BlurController& blur, Shared::IUser& user) : BlurSingletonViewModel(blur), _user(user) {}
//
//    private:
//     void HandleInstanceCreation() override { Model().Amount.SetValue(...); }
//     Subscription _close = Model().Close.Listen(On<&GiftViewModel::Close>(this));
namespace Zendrik::Game {

class SingletonViewModelBase : public BindingViewModel {
 public:
  ~SingletonViewModelBase() override;

  void Dispose() override;

 protected:
  explicit SingletonViewModelBase(NewModel model);

 private:
  Engine::Object* CreateInstance(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row) final;
  void HandleShowedChanged(bool isShowed) final;
};
using ISingletonViewModel = SingletonViewModelBase;

// While a blocking screen is shown, no widget appears on the board.
class BlockerSingletonViewModelBase : public SingletonViewModelBase {
 public:
  void Show(Completion completion = {}) override;

 protected:
  BlockerSingletonViewModelBase(NewModel model, IUIFeedbackContext& feedback)
      : SingletonViewModelBase(std::move(model)), _widgetsBlock(feedback) {}

  IUIFeedbackContext& Feedback() const { return _widgetsBlock.Feedback(); }
  void CleanUpShow() override { _widgetsBlock.Lower(); }

 private:
  WidgetsBlock _widgetsBlock;
};

// A blurred screen has the blurred game as its background. If it lies over another screen, it shows the object
// "Background" of its view instead.
//
// Show first waits until the game is blurred. If the screen is hidden during this wait, `completion` is called too. If
// the screen is already shown, `completion` is never called.
class BlurSingletonViewModelBase : public BlockerSingletonViewModelBase, public BlurDemand {
 public:
  void Show(Completion completion = {}) override;
  bool IsShowPending() const final { return _isShowPending; }

 protected:
  BlurSingletonViewModelBase(NewModel model, BlurController& blur);

 private:
  bool TakesBackButton() const final { return true; }
  Awaiter<> ShowProcess();
  void ShowOverBlur();
  void CleanUpShow() final;
  void OnBackgroundChanged(bool /*previous*/, bool isActive) { ShowBackground(isActive); }
  void ShowBackground(bool isActive) const;

  std::vector<Completion> _completionsOfShow;  // called when the screen is shown, or when it is hidden before
  bool _isShowPending = false;                 // true while Show is waiting for the blur
  Subscription _background =
      IsBackgroundActive.Changed.Listen(On<&BlurSingletonViewModelBase::OnBackgroundChanged>(this));
};

template <class TModel>
struct SingletonViewModel : WithModelAsset<SingletonViewModelBase, TModel> {
  SingletonViewModel() {}
};

template <class TModel>
struct BlockerSingletonViewModel : WithModelAsset<BlockerSingletonViewModelBase, TModel> {
  explicit BlockerSingletonViewModel(IUIFeedbackContext& feedback)
      : BlockerSingletonViewModel::WithModelAsset(feedback) {}
};

template <class TModel>
struct BlurSingletonViewModel : WithModelAsset<BlurSingletonViewModelBase, TModel> {
  explicit BlurSingletonViewModel(BlurController& blur) : BlurSingletonViewModel::WithModelAsset(blur) {}
};

}  // namespace Zendrik::Game
