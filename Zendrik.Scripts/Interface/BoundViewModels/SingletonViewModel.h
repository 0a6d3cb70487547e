#pragma once

#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

// Bound view models of which a scope has one each: screens, popups, parts of the HUD. The view goes on the stack of the
// row, and the back key hides it.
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

// Holds the widgets of the HUD back from a Show until it is hidden.
class BlockerSingletonViewModelBase : public SingletonViewModelBase {
 public:
  void Show(Completion completion = {}) override;

 protected:
  BlockerSingletonViewModelBase(NewModel model, IUIFeedbackContext& feedback)
      : SingletonViewModelBase(std::move(model)), _block(feedback) {}

  IUIFeedbackContext& Feedback() const { return _block.Feedback(); }
  void LeaveStage() override { _block.Lower(); }

 private:
  WidgetsBlock _block;
};

// A blocker over the blurred game, which switches the object "Background" of its view as the blur asks. Show waits for
// the blur and meanwhile takes in further ones; a hide ends them, and they complete. Once it is shown, Show does
// nothing and does not complete.
class BlurSingletonViewModelBase : public BlockerSingletonViewModelBase, public BlurDemand {
 public:
  void Show(Completion completion = {}) override;
  bool IsShowPending() const final { return _isShowPending; }

 protected:
  BlurSingletonViewModelBase(NewModel model, BlurController& blur);

 private:
  bool TakesBackButton() const final { return true; }
  Awaiter<> ShowProcess();
  void LeaveStage() final;
  void ShowBackground(bool, bool isActive) const;

  std::vector<Completion> _completions;
  bool _isShowPending = false;
  Subscription _background = IsBackgroundActive.Changed.Listen(On<&BlurSingletonViewModelBase::ShowBackground>(this));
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
