#pragma once

#include <optional>
#include <string_view>

#include "Engine/Content/LoadHandle.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

// Presenters that exist once in each session. When such a presenter is first shown, it loads its view from the template
// that its row in Content/Screens/ names. It keeps the view until it is disposed. The back key hides the screen. Derive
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

// The base of all presenters that exist once in each session.
class SingletonUIPresenterBase : public UIViewPresenterBase {
 public:
  ~SingletonUIPresenterBase() override;

  // Shows the screen, and then calls `completion`. If the screen is already shown, only calls `completion`.
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;
  // Returns true if ShowView was called, but is still waiting for the view or for the blur.
  bool IsShowPending() const { return _isShowPending; }
  // Waits until the screen is not shown, and not about to be shown either.
  Awaiter<> WaitUntilHidden();

  // Loads the view if there is none yet, without showing it. Returns whether there is a view now. `containerName` is
  // the name of the template to load. It is only needed for presenters that can have several templates.
  Awaiter<bool> CreateInstanceIfRequiredAsync(std::string_view containerName = {});
  // Destroys the view. The next ShowView loads a new one.
  void ReleaseInstanceIfRequired();

 protected:
  SingletonUIPresenterBase();

  bool HideOnBackButton() const override { return true; }
  void OnDispose() override;

  // Blocking and blurred screens prepare something before their view is loaded: they keep widgets from coming up, and
  // blur the game. PrepareShow does this, and returns false if the screen was hidden meanwhile. CleanUpShow undoes it
  // whenever the screen is hidden or couldn't be shown.
  virtual Awaiter<bool> PrepareShow() { return Framework::ToAsync(true); }
  virtual void CleanUpShow() {}
  // Called when a new view has been loaded, before it is shown.
  virtual void OnViewLoaded() {}

 private:
  Awaiter<> ShowWhenReady(bool useAnimation);
  void FinishShow(bool useAnimation);
  Awaiter<> Load(std::string containerName);
  void MakeViewOf(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);
  void CancelPendingShow();

  std::vector<Completion> _completions;  // called when the screen is shown
  // How often the screen was hidden. ShowWhenReady compares this after each wait, to learn whether the screen was
  // hidden meanwhile.
  unsigned _hideCount = 0;
  bool _isShowPending = false;
  std::optional<Awaiter<>> _load;
  // Cancelled by ReleaseInstanceIfRequired, so that a view that is still loading isn't made any more.
  Framework::CancellationSource _release;
};

// The base of blocking screens: while one is shown, no widget appears on the board.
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

// The base of blurred screens: blocking screens that have the blurred game as their background.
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
