#pragma once

#include <optional>
#include <string_view>

#include "Engine/Content/LoadHandle.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

// Presenters that exist once. When such a presenter is first shown, it loads its view from the template that its row in
// Content/Screens/ names. By default, it keeps the view until it is disposed, and the back key hides the screen. Derive
// from SingletonUIPresenter, BlockerSingletonUIPresenter or BlurSingletonUIPresenter, at the end of this file:
//
//   class GiftUIPresenter : public BlurSingletonUIPresenter<GiftUIView> {
//    public:
//     GiftUIPresenter(BlurController& blur, IUser& user) : BlurSingletonUIPresenter(blur), _user(user) {}
//
// ShowView may first have to wait for the view or for the blur. Its `completion` is called when the view is shown. It
// is also called if the view can't be loaded, or if the presenter is hidden during the wait. It is never called if the
// presenter is disposed.
namespace Zendrik::Game {

struct ScreenRow;

class SingletonUIPresenterBase : public UIViewPresenterBase {
 public:
  ~SingletonUIPresenterBase() override;

  // If the screen is already shown, only calls `completion`.
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;
  bool IsShowPending() const { return _isShowPending; }  // ShowView is waiting for the view or for the blur
  Awaiter<> WaitUntilHidden();

  // Returns whether there is a view now. `containerName` is the template to load, and is only needed for presenters
  // that can have several.
  Awaiter<bool> CreateInstanceIfRequiredAsync(std::string_view containerName = {});
  // The next ShowView loads a new view.
  void ReleaseInstanceIfRequired();

 protected:
  SingletonUIPresenterBase();

  bool HideOnBackButton() const override { return true; }
  void OnDispose() override;

  // Blocking screens keep widgets from coming up, and blurred screens also blur the game. PrepareShow does this before
  // the view is loaded, and returns false if the screen was hidden meanwhile. CleanUpShow undoes it.
  virtual Awaiter<bool> PrepareShow() { return Framework::ToAsync(true); }
  virtual void CleanUpShow() {}
  virtual void OnViewLoaded() {}  // before the view is shown

 private:
  Awaiter<> ShowWhenReady(bool useAnimation);
  void FinishShow(bool useAnimation);
  Awaiter<> Load(std::string containerName);
  void MakeViewOf(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);
  void CancelPendingShow();

  std::vector<Completion> _completions;  // called when the screen is shown
  // ShowWhenReady compares this after each wait, to learn whether the screen was hidden meanwhile.
  unsigned _hideCount = 0;
  bool _isShowPending = false;
  std::optional<Awaiter<>> _load;
  // Cancelled by ReleaseInstanceIfRequired, so that a view that is still loading isn't made any more.
  Framework::CancellationSource _stopLoad;
};

// While a blocking screen is shown, no widget appears on the board.
class BlockerSingletonUIPresenterBase : public SingletonUIPresenterBase {
 public:
  explicit BlockerSingletonUIPresenterBase(IUIFeedbackContext& feedback) : _widgetsBlock(feedback) {}

 protected:
  IUIFeedbackContext& Feedback() const { return _widgetsBlock.Feedback(); }
  Awaiter<bool> PrepareShow() override;
  void CleanUpShow() override { _widgetsBlock.Lower(); }

 private:
  WidgetsBlock _widgetsBlock;
};

// Blurred screens have the blurred game as their background.
class BlurSingletonUIPresenterBase : public BlockerSingletonUIPresenterBase, public BlurDemand {
 public:
  explicit BlurSingletonUIPresenterBase(BlurController& blur);

 private:
  bool TakesBackButton() const final { return true; }
  Awaiter<bool> PrepareShow() final;
  void CleanUpShow() final;
  void OnViewLoaded() final;
};

template <class TView>
struct SingletonUIPresenter : TypedPresenter<SingletonUIPresenterBase, TView> {};

template <class TView>
struct BlockerSingletonUIPresenter : TypedPresenter<BlockerSingletonUIPresenterBase, TView> {
  explicit BlockerSingletonUIPresenter(IUIFeedbackContext& feedback)
      : BlockerSingletonUIPresenter::TypedPresenter(feedback) {}
};

template <class TView>
struct BlurSingletonUIPresenter : TypedPresenter<BlurSingletonUIPresenterBase, TView> {
  explicit BlurSingletonUIPresenter(BlurController& blur) : BlurSingletonUIPresenter::TypedPresenter(blur) {}
};

}  // namespace Zendrik::Game
