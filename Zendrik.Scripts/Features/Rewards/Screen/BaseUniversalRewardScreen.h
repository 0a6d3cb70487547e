#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Zendrik.Scripts/Features/Rewards/Screen/UniversalRewardScreenModel.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

// Shows what the player has just been given: the items of a stash come one after the other, and go the other way round
// when they are collected. With the dice rolling by themselves it collects by itself, and with an empty stash it
// closes. The counters of the HUD stand still until it has gone.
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
    std::shared_ptr<IUniversalRewardStash> Stash{};
    std::string TitleKey = UNIVERSAL_SUCCESS_LANGUAGE_KEY;
    std::string DescriptionKey{};
    std::string ShowKey = UNIVERSAL_SHOW_ANIMATION_KEY;
    std::string HideKey = UNIVERSAL_HIDE_ANIMATION_KEY;
    // Without it, collecting closes the screen at once.
    bool AnimateCollect = true;
  };
  class Executor;

  BaseUniversalRewardScreenViewModel(BlurController& blur, AudioManager& audioManager, ClientData& clientData,
                                     PopupManager& popupManager, ICollectionPackScreen& packScreen,
                                     AnalyticsModel* analytics);
  ~BaseUniversalRewardScreenViewModel() override;

  // Shows a prize as soon as popups may come up: at once over an IAvailableForPopupView, else when that has closed. One
  // with nothing to show is over at once. The award is needed for the call alone. Wait for the end before the next
  // thing comes up, or it covers the packs. The showing needs no stash.
  Awaiter<> ShowAward(const Shared::IAwardResult& award, Showing showing,
                      std::function<void(BasePopupExecutor&)> onQueued = {});
  Awaiter<> ShowAward(const Shared::IAwardResult& award) { return ShowAward(award, Showing()); }

  // For those who fill a stash themselves.
  IIconSettings IconSettings() const { return {Model().CounterIconSize, Model().ItemPackIconSize}; }
  // Before each Show.
  void Setup(Showing showing) { _next = std::move(showing); }
  void Show(Completion completion = {}) override;

  // Waits for the last item to have come. A second call cuts their going short.
  void Collect();
  // Shows at once the items that have not come yet.
  void SkipShowAnimation() { _items.SkipShowAnimation(); }

  const std::vector<std::unique_ptr<IRewardItemView>>& RewardItemCounterViewModels() const { return _items.Views(); }
  // From collecting until the last of its packs has been opened.
  bool IsOpeningPacks = false;

 protected:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;

  virtual Awaiter<> HideRewardViews() = 0;
  // The first item stays, and goes with the screen.
  virtual void SkipHideAnimation() { _items.SkipHideAnimation(1); }
  virtual void CompleteCollect() { Hide(); }

  RewardItemChain _items;

 private:
  Awaiter<> HoldCurrencies();
  void RewindShowClip();
  Awaiter<> PlayShowAnimation();
  void StartCountdown();
  void StopCountdown() { std::exchange(_autoCollect, {}).Cancel(); }
  void OnShowedChanged(bool isShowed, BindingViewModel&);

  Awaiter<> CreateRewardsViews();
  Awaiter<> CollectWhenShown();
  void HandOverPacks();

  AudioManager& _audioManager;
  ClientData& _clientData;
  PopupManager& _popupManager;
  ICollectionPackScreen& _packScreen;
  AnalyticsModel* _analytics;

  Showing _next, _showing;
  bool _isCollected = false, _holdsSounds = false;

  Shared::ConstFlag _flag{true};
  Shared::SetFlag _canCollectEarly{false};
  Framework::CancellationSource _autoCollect;
  Subscription _showed = OnShowedStatusChanged.Listen(On<&BaseUniversalRewardScreenViewModel::OnShowedChanged>(this));
  Framework::Tasks _whileShown;
};

// One showing, as a popup.
class BaseUniversalRewardScreenViewModel::Executor : public BasePopupExecutor {
 public:
  Executor(BaseUniversalRewardScreenViewModel& viewModel, Showing showing)
      : BasePopupExecutor(5, PopupTriggerEvent::Any, true), _viewModel(viewModel), _showing(std::move(showing)) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override;

  BaseUniversalRewardScreenViewModel& _viewModel;
  Showing _showing;
};

}  // namespace Zendrik::Game
