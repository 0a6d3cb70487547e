#pragma once

#include <optional>
#include <string_view>

#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

// Presenters of which a session has one each. The view is loaded from the presenter's row at the first show, and stays
// until the presenter is disposed; the back key hides it.
//
//   class GiftUIPresenter : public BlurSingletonUIPresenter<GiftUIView> {
//    public:
//     GiftUIPresenter(BlurController& blur, IUser& user) : BlurSingletonUIPresenter(blur), _user(user) {}
//
// A show that still waits for the blur or the view takes in further ones, and is dropped by a hide or the disposal,
// completions and all. One whose load fails is logged, and completes with the presenter hidden.
namespace Zendrik::Game {

class SingletonUIPresenterBase : public UIViewPresenterBase {
 public:
  ~SingletonUIPresenterBase() override;

  // One that is shown only completes.
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;
  bool IsShowPending() const { return _isShowPending; }
  // Over when it is neither shown nor about to be.
  Awaiter<> WaitUntilHidden();

  // Whether there is a view afterwards, new or not. A presenter with several rows is told the template of the one to
  // use.
  Awaiter<bool> CreateInstanceIfRequiredAsync(std::string_view containerName = {});
  // Destroys the view; the next show loads another.
  void ReleaseInstanceIfRequired();

 protected:
  SingletonUIPresenterBase();

  bool HideOnBackButton() const override { return true; }
  void OnDispose() override;

  // What the forms below take before the view is loaded, and give back when the show is over or given up.
  virtual Awaiter<bool> TakeStage() { return Framework::ToAsync(true); }
  virtual void LeaveStage() {}
  virtual void OnViewLoaded() {}

 private:
  Awaiter<> ShowWhenReady(bool useAnimation, unsigned number);
  Awaiter<> Load(std::string containerName);
  void DropPendingShow();

  std::vector<Completion> _completions;
  unsigned _shows = 0;
  bool _isShowPending = false;
  std::optional<Awaiter<>> _load;
  Framework::CancellationSource _release;
};

// Holds the widgets of the HUD back while it is shown.
class BlockerSingletonUIPresenterBase : public SingletonUIPresenterBase {
 public:
  explicit BlockerSingletonUIPresenterBase(IUIFeedbackContext& feedback) : _block(feedback) {}

 protected:
  IUIFeedbackContext& Feedback() const { return _block.Feedback(); }
  Awaiter<bool> TakeStage() override;
  void LeaveStage() override { _block.Lower(); }

 private:
  WidgetsBlock _block;
};

// A blocker over the blurred game.
class BlurSingletonUIPresenterBase : public BlockerSingletonUIPresenterBase, public BlurDemand {
 public:
  explicit BlurSingletonUIPresenterBase(BlurController& blur);

 private:
  bool TakesBackButton() const final { return true; }
  Awaiter<bool> TakeStage() final;
  void LeaveStage() final;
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
