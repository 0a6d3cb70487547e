#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Zendrik.Scripts/Features/Rewards/Screen/UniversalRewardScreenModel.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

// The screen that shows the player a reward that they have just got. Its items, such as 50 energy and a pack of cards,
// appear one after the other. When the player presses "Collect", they disappear in reverse order. During auto roll,
// they are collected without a press. The counters at the top, such as the player's energy, only show the new amounts
// after the screen has been hidden.
//
//   const Shared::IMakeResult made = action.Make(_user);
//   if (made.IsRight()) co_await _rewardScreen.ShowAward(*made.AsRight().AwardResult);
namespace Zendrik::Game {

class AnalyticsModel;
class ICollectionPackScreen;
class PopupManager;
struct ClientData;

class BaseUniversalRewardScreenViewModel : public BlurSingletonViewModel<UniversalRewardScreenModel> {
 public:
  static constexpr const char* UNIVERSAL_SUCCESS_LANGUAGE_KEY = "universal_title_success";
  static constexpr const char* UNIVERSAL_SHOW_ANIMATION_KEY = "GetRewardScreen_show";
  static constexpr const char* UNIVERSAL_HIDE_ANIMATION_KEY = "GetRewardScreen_hide";

  struct Showing {
    std::shared_ptr<IUniversalRewardStash> Stash{};  // the items
    std::string TitleKey = UNIVERSAL_SUCCESS_LANGUAGE_KEY;
    std::string DescriptionKey{};
    std::string ShowKey = UNIVERSAL_SHOW_ANIMATION_KEY;  // the animation with which the screen opens
    std::string HideKey = UNIVERSAL_HIDE_ANIMATION_KEY;  // and the one with which it closes
    bool AnimateCollect = true;  // if false, the screen closes without animations when the items are collected
  };
  class Executor;

  BaseUniversalRewardScreenViewModel(BlurController& blur, AudioManager& audioManager, ClientData& clientData,
                                     PopupManager& popupManager, ICollectionPackScreen& packScreen,
                                     AnalyticsModel* analytics);
  ~BaseUniversalRewardScreenViewModel() override;

  // Shows what `award` contains, as soon as it is this screen's turn among the popups. Completes when the player has
  // closed the screen and opened all packs of cards, or at once if there is nothing to show. Wait for this before you
  // show anything else, because that would cover the packs.
  //
  // `award` may be destroyed when the function has returned. `showing` says how the screen looks. Leave its Stash
  // empty, because the items come from the award. `onQueued` is called when the popup with the screen has been added to
  // the queue.
  Awaiter<> ShowAward(const Shared::IAwardResult& award, Showing showing,
                      std::function<void(BasePopupExecutor&)> onQueued = {});
  Awaiter<> ShowAward(const Shared::IAwardResult& award) { return ShowAward(award, Showing()); }

  // You only need this if you fill the list of items (the stash) yourself.
  IIconSettings IconSettings() const { return {Model().CounterIconSize, Model().ItemPackIconSize}; }
  // Sets what the screen shows when Show is called the next time. Show throws an error if Setup was never called.
  void Setup(Showing showing) { _next = std::move(showing); }
  void Show(Completion completion = {}) override;

  // Lets the items disappear one after the other, as soon as all of them have appeared. If this is called again, makes
  // all items disappear at once.
  void Collect();
  void SkipShowAnimation() { _items.SkipShowAnimation(); }

  const std::vector<std::unique_ptr<IRewardItemView>>& RewardItemCounterViewModels() const { return _items.Views(); }
  // True from the moment when the player collects packs of cards until they have opened the last one.
  bool IsOpeningPacks = false;

 protected:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;

  // Completes when the screen can close.
  virtual Awaiter<> HideRewardViews() = 0;
  // Makes the items invisible at once, except for the first one, which disappears together with the screen.
  virtual void SkipHideAnimation() { _items.SkipHideAnimation(/*first=*/1); }
  virtual void CompleteCollect() { Hide(); }

  RewardItemChain _items;

 private:
  void HoldCountersUntilHidden();
  Awaiter<> CleanUpWhenHidden();
  void ReleaseCounters();
  void ReplaceReward();
  void PrepareShowAnimation();
  Awaiter<> PlayShowAnimation();
  void StartCountdown();
  void StopCountdown() { std::exchange(_autoCollect, {}).Cancel(); }
  void OnShowedChanged(bool isShowed, BindingViewModel&);

  Awaiter<> CreateRewardsViews();
  Awaiter<> SkipHidingWhenItemsShown();
  Awaiter<> CollectWhenItemsShown();
  void HandOverPacks();
  void QueuePopupWithPacks();

  AudioManager& _audioManager;
  ClientData& _clientData;
  PopupManager& _popupManager;
  ICollectionPackScreen& _packScreen;
  AnalyticsModel* _analytics;

  Showing _next;              // from Setup, for the next Show
  Showing _showing;           // what is shown now, or was shown last
  bool _isCollected = false;  // the player has pressed "Collect", or the countdown of auto roll is over
  bool _holdsSounds = false;  // the sounds are loaded, and have to be released

  Shared::ConstFlag _flag{true};  // keeps the counters of the HUD from showing the new amounts
  Shared::SetFlag _isAutoCollectButtonEnabled{false};
  Framework::CancellationSource _autoCollect;
  Subscription _showed = OnShowedStatusChanged.Listen(On<&BaseUniversalRewardScreenViewModel::OnShowedChanged>(this));
  Framework::Tasks _whileShown;
};

// A popup that shows one reward on the screen.
class BaseUniversalRewardScreenViewModel::Executor : public BasePopupExecutor {
 public:
  Executor(BaseUniversalRewardScreenViewModel& viewModel, Showing showing)
      : BasePopupExecutor(/*sortIndex=*/5, PopupTriggerEvent::Any, /*overLocked=*/true),
        _viewModel(viewModel),
        _showing(std::move(showing)) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override;

  BaseUniversalRewardScreenViewModel& _viewModel;
  Showing _showing;
};

}  // namespace Zendrik::Game
