#include "Zendrik.Scripts/Features/Rewards/Screen/BaseUniversalRewardScreen.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {
namespace {

using RewardScreen = BaseUniversalRewardScreenViewModel;

}  // namespace

RewardScreen::BaseUniversalRewardScreenViewModel(BlurController& blur, AudioManager& audioManager,
                                                 ClientData& clientData, PopupManager& popupManager,
                                                 ICollectionPackScreen& packScreen, AnalyticsModel* analytics)
    : BlurSingletonViewModel(blur),
      _items(Model(), audioManager),
      _audioManager(audioManager),
      _clientData(clientData),
      _popupManager(popupManager),
      _packScreen(packScreen),
      _analytics(analytics) {}

RewardScreen::~BaseUniversalRewardScreenViewModel() {
  StopCountdown();
}

void RewardScreen::HandleInstanceCreation() {
  // The sounds of the items have to be ready when the first item appears.
  const UniversalRewardAudioDescription& sounds = _audioManager.References.UniversalRewardAudioDescription;
  Forget(_audioManager.Preload(sounds.ItemDrop));
  Forget(_audioManager.Preload(sounds.ItemHide));
  _holdsSounds = true;

  // The animation with which the screen opens raises ShowContent when the items have to appear.
  OnCommand(Model().Collect, [this] { Collect(); });
  OnCommand(Model().SkipAnimation, [this] { SkipShowAnimation(); });
  OnCommand(Model().ShowContent, [this] { _whileShown.Start(CreateRewardsViews()); });

  // During auto roll, the items are collected after a countdown. With this button, the player can collect them earlier.
  // PlayShowAnimation enables the button when the screen has opened.
  const auto& button = Model().IsActiveAutoCollectButton.Value();
  if (button) button->Interactable.AddFlag(_isAutoCollectButtonEnabled);
  PrepareShowAnimation();  // Show plays it as soon as the screen can be seen
}

void RewardScreen::HandleInstanceRelease() {
  _items.RemoveItemViews();
  if (!_holdsSounds) return;
  _holdsSounds = false;
  const UniversalRewardAudioDescription& sounds = _audioManager.References.UniversalRewardAudioDescription;
  _audioManager.Free(sounds.ItemDrop);
  _audioManager.Free(sounds.ItemHide);
}

// If the screen is open already, it goes on showing the previous reward.
void RewardScreen::Show(Completion completion) {
  const bool isOpen = IsShowed() || IsShowPending();
  if (isOpen) return BlurSingletonViewModel::Show(std::move(completion));
  // Setup has stored in _next what to show. Its Stash is the list of items.
  if (!_next.Stash) throw Framework::InvalidOperationError("The reward screen has not been set up.");

  ForgetLostView();  // if somebody else has destroyed the view, a new one is loaded
  ReplaceReward();
  if (_analytics) _analytics->SendScreenSwitch("universal_reward_screen");

  BlurSingletonViewModel::Show([this, completion] {
    if (completion) completion();
    if (IsShowed()) _whileShown.Start(PlayShowAnimation());
  });
  HoldCountersUntilHidden();  // the numbers at the top of the board, such as the energy, change only afterwards
}

// As long as _flag is set, the counters at the top of the board, such as the energy, show their old amounts, although
// the player has the reward already.
void RewardScreen::HoldCountersUntilHidden() {
  const bool isFlagNew = Feedback().GlobalCurrencyFlag.AddUniqueFlag(_flag);
  if (isFlagNew) Forget(CleanUpWhenHidden());  // otherwise, CleanUpWhenHidden is still waiting since an earlier call
}

// Takes over the reward that Setup has stored in _next. Its items appear later.
void RewardScreen::ReplaceReward() {
  _items.RemoveItemViews();
  _showing = _next;
  IsOpeningPacks = false;
  _isCollected = false;
  Model().TitleKey.SetValue(_showing.TitleKey);
  Model().DescriptionKey.SetValue(_showing.DescriptionKey);
  PrepareShowAnimation();
}

// Lets the counters at the top of the board show the new amounts.
void RewardScreen::ReleaseCounters() {
  Feedback().GlobalCurrencyFlag.RemoveFlag(_flag);

  // Another screen may still keep the counters from changing. In this case, ask them to show at least this reward now.
  const bool areCountersHeld = Feedback().GlobalCurrencyFlag.Value();
  if (areCountersHeld) Feedback().ShowIntermediateValue.Call();
}

// Called when the screen opens. Until it is hidden, the counters at the top of the board, such as the energy, show
// their old amounts: HoldCountersUntilHidden holds them.
Awaiter<> RewardScreen::CleanUpWhenHidden() {
  co_await WaitUntilHidden();  // completes as soon as the screen begins to fade out
  ReleaseCounters();

  // Remove the items when the screen has faded out, unless it has been opened again for the next reward.
  const auto isShown = [this] { return IsShowed() || IsShowPending(); };
  while (InstanceIsActive() && !isShown()) co_await Engine::NextFrame();
  if (!isShown()) _items.RemoveItemViews();
}

// What is still going on must not disturb the next reward.
void RewardScreen::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (isShowed) return;
  StopCountdown();
  _items.Stop();
  _whileShown.Stop();
}

// Lets the screen look as in the first frame of the animation with which it opens.
void RewardScreen::PrepareShowAnimation() {
  if (const auto& animation = Model().Animation.Value()) AnimationExtension::Reset(*animation, _showing.ShowKey);
}

// During auto roll, a countdown collects the items without a click.
Awaiter<> RewardScreen::PlayShowAnimation() {
  const bool isAutoCollect = _clientData.IsAutoDiceRoll.Value();
  Model().AutoCloseProgress.SetValue(0);
  Model().CollectStateGroup.SetValue(isAutoCollect);  // chooses the button: with or without a countdown
  _isAutoCollectButtonEnabled.SetValue(false);        // until the screen has opened
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, _showing.ShowKey);

  // Let the items appear. Usually, the animation has already called CreateRewardsViews by its command ShowContent. Then
  // this second call does nothing.
  _whileShown.Start(CreateRewardsViews());
  _isAutoCollectButtonEnabled.SetValue(true);
  if (isAutoCollect && !_isCollected) StartCountdown();
}

void RewardScreen::StartCountdown() {
  Model().AutoCloseProgress.SetValue(0);

  // AutoCollect goes on calling showProgress even after the countdown has been cancelled. These calls must not change
  // the progress bar, because the screen may already show the next reward.
  const CancellationToken token = _autoCollect.Token();
  const auto showProgress = [this, token](float progress) {
    if (!token.IsCancelled()) Model().AutoCloseProgress.SetValue(progress);
  };
  ProgressHelper::AutoCollect(showProgress, [this] { Collect(); }, Model().AutoCollectSeconds, token);
}

// Called during the animation with which the screen opens, and again at its end, in case the animation hasn't called
// this. Only the first call has an effect.
Awaiter<> RewardScreen::CreateRewardsViews() {
  if (_items.IsFilled() || _isCollected || !IsShowed()) co_return;
  co_await _whileShown.Own(_items.ShowRewards(_showing.Stash->GetStash()));

  // A pack of cards is an item too, so a reward that consists only of packs isn't empty.
  const bool hasNothingToShow = RewardItemCounterViewModels().empty();
  if (hasNothingToShow) co_return Hide();

  // Another screen will open the packs. It gets them now, and not only when the player presses "Collect". So the packs
  // aren't lost if this screen is closed in another way.
  if (_showing.Stash->HavePacks()) HandOverPacks();
}

// Called when the player presses "Collect", and when the countdown of auto roll is over.
void RewardScreen::Collect() {
  StopCountdown();

  // If the screen has no items yet, the player has to press again later.
  const bool canCollect = _items.IsFilled() && IsShowed();
  if (!canCollect) return;

  const bool isFirstPress = !_isCollected;
  _isCollected = true;
  if (isFirstPress) {
    _whileShown.Start(CollectWhenItemsShown());
  } else {
    // The player doesn't want to wait until the items have disappeared one by one. This makes them invisible at once,
    // so that CollectWhenItemsShown, which is still running, closes the screen.
    _whileShown.Start(SkipHidingWhenItemsShown());
  }
}

// CollectWhenItemsShown, which is waiting for the items to disappear, then goes on and closes the screen.
Awaiter<> RewardScreen::SkipHidingWhenItemsShown() {
  co_await _items.WaitUntilShown();
  SkipHideAnimation();
}

Awaiter<> RewardScreen::CollectWhenItemsShown() {
  co_await _items.WaitUntilShown();

  // Some variants of the screen close without animations.
  if (_showing.AnimateCollect) {
    co_await HideRewardViews();
    co_await AnimationExtension::PlayFromStartAsync(Model().Animation, _showing.HideKey);
  }

  if (_showing.Stash->HavePacks()) QueuePopupWithPacks();  // it comes when this screen is closed
  CompleteCollect();                                       // closes this screen
}

void RewardScreen::QueuePopupWithPacks() {
  HandOverPacks();        // usually, CreateRewardsViews has done this already, and the packs aren't added again
  IsOpeningPacks = true;  // until the player has opened all packs: ShowAward waits for this
  _popupManager.AddOverPopup(
      std::make_unique<CollectionPackPopupExecutor>(_packScreen, /*sortIndex=*/10, PopupTriggerEvent::Any));
}

// The player opens the packs on another screen. This one may have been destroyed by then, and `self` is then null.
void RewardScreen::HandOverPacks() {
  const auto onAllOpened = [self = ServiceRef(*this)] {
    if (self) self->IsOpeningPacks = false;
  };
  _packScreen.Init(_showing.Stash->CollectionItemPackResults(), onAllOpened);
}

Awaiter<> RewardScreen::ShowAward(const Shared::IAwardResult& award, Showing showing,
                                  std::function<void(BasePopupExecutor&)> onQueued) {
  // The stash turns the award into a list of items with icons, which the screen shows.
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(award, IconSettings());
  const bool hasNothingToShow = stash->StashCount() == 0;
  if (hasNothingToShow) co_return;
  showing.Stash = stash;

  auto popup = std::make_unique<Executor>(*this, std::move(showing));
  BasePopupExecutor& queued = *popup;
  const Awaiter<> shown = popup->WaitCompletion();
  _popupManager.AddOverPopup(std::move(popup));
  const bool wasDestroyed = shown.IsAbandoned();  // if the session is ending, the popup is destroyed instead of queued
  if (wasDestroyed) co_return;
  if (onQueued) onQueued(queued);

  // Wait until the player has closed the screen. If the award contains packs of cards, another screen opens them next.
  // IsOpeningPacks is true until the player has opened them all.
  co_await shown;
  while (IsOpeningPacks) co_await Engine::NextFrame();
}

Awaiter<> RewardScreen::Executor::ExecuteInternal(PopupTriggerEvent) {
  // The screen may still show a reward that didn't come by a popup. Wait until the player has closed it.
  co_await _viewModel.WaitUntilHidden();
  _viewModel.Setup(std::move(_showing));
  _viewModel.Show();
  co_await _viewModel.WaitUntilHidden();
}

}  // namespace Zendrik::Game
