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
  const UniversalRewardAudioDescription& sounds = _audioManager.References.UniversalRewardAudioDescription;
  Forget(_audioManager.Preload(sounds.ItemDrop));
  Forget(_audioManager.Preload(sounds.ItemHide));
  _holdsSounds = true;

  OnCommand(Model().Collect, [this] { Collect(); });
  OnCommand(Model().SkipAnimation, [this] { SkipShowAnimation(); });
  OnCommand(Model().ShowContent, [this] { _whileShown.Start(CreateRewardsViews()); });
  if (const auto& button = Model().IsActiveAutoCollectButton.Value()) button->Interactable.AddFlag(_canCollectEarly);
  RewindShowClip();
}

void RewardScreen::HandleInstanceRelease() {
  _items.RemoveItemViews();
  if (!std::exchange(_holdsSounds, false)) return;
  const UniversalRewardAudioDescription& sounds = _audioManager.References.UniversalRewardAudioDescription;
  _audioManager.Free(sounds.ItemDrop);
  _audioManager.Free(sounds.ItemHide);
}

// The screen

void RewardScreen::Show(Completion completion) {
  if (IsShowed() || IsShowPending()) return BlurSingletonViewModel::Show(std::move(completion));
  if (!_next.Stash) throw Framework::InvalidOperationError("The reward screen has not been set up.");
  ForgetLostView();
  _items.RemoveItemViews();
  _showing = _next;
  IsOpeningPacks = _isCollected = false;
  Model().TitleKey.SetValue(_showing.TitleKey);
  Model().DescriptionKey.SetValue(_showing.DescriptionKey);
  RewindShowClip();
  if (_analytics) _analytics->SendScreenSwitch("universal_reward_screen");

  BlurSingletonViewModel::Show([this, completion] {
    if (completion) completion();
    if (IsShowed()) _whileShown.Start(PlayShowAnimation());
  });
  if (Feedback().GlobalCurrencyFlag.AddUniqueFlag(_flag)) Forget(HoldCurrencies());
}

// However the showing ends: by a hide, a release or a failed load. The counters have counted this prize in by the time
// that the next one comes up.
Awaiter<> RewardScreen::HoldCurrencies() {
  co_await WaitUntilHidden();
  Feedback().GlobalCurrencyFlag.RemoveFlag(_flag);
  if (Feedback().GlobalCurrencyFlag.Value()) Feedback().ShowIntermediateValue.Call();
  const auto isShown = [this] { return IsShowed() || IsShowPending(); };
  while (InstanceIsActive() && !isShown()) co_await Engine::NextFrame();
  if (!isShown()) _items.RemoveItemViews();
}

// Nothing of one showing may reach into the next.
void RewardScreen::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (isShowed) return;
  StopCountdown();
  _items.Stop();
  _whileShown.Stop();
}

void RewardScreen::RewindShowClip() {
  if (const auto& animation = Model().Animation.Value()) AnimationExtension::Reset(*animation, _showing.ShowKey);
}

Awaiter<> RewardScreen::PlayShowAnimation() {
  const bool isAutoCollect = _clientData.IsAutoDiceRoll.Value();
  Model().AutoCloseProgress.SetValue(0);
  Model().CollectStateGroup.SetValue(isAutoCollect);
  _canCollectEarly.SetValue(false);
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, _showing.ShowKey);
  // In case the clip has not asked for them.
  _whileShown.Start(CreateRewardsViews());
  _canCollectEarly.SetValue(true);
  if (isAutoCollect && !_isCollected) StartCountdown();
}

void RewardScreen::StartCountdown() {
  Model().AutoCloseProgress.SetValue(0);
  const CancellationToken token = _autoCollect.Token();
  const auto showProgress = [this, token](float progress) {
    if (!token.IsCancelled()) Model().AutoCloseProgress.SetValue(progress);
  };
  ProgressHelper::AutoCollect(showProgress, [this] { Collect(); }, Model().AutoCollectSeconds, token);
}

Awaiter<> RewardScreen::CreateRewardsViews() {
  if (_items.IsFilled() || _isCollected || !IsShowed()) co_return;
  co_await _whileShown.Own(_items.ShowRewards(_showing.Stash->GetStash()));
  if (RewardItemCounterViewModels().empty()) co_return Hide();
  if (_showing.Stash->HavePacks()) HandOverPacks();
}

void RewardScreen::Collect() {
  StopCountdown();
  if (_items.IsFilled() && IsShowed()) _whileShown.Start(CollectWhenShown());
}

Awaiter<> RewardScreen::CollectWhenShown() {
  const bool isRepeated = std::exchange(_isCollected, true);
  co_await _items.WaitUntilShown();
  if (isRepeated) co_return SkipHideAnimation();

  if (_showing.AnimateCollect) {
    co_await HideRewardViews();
    co_await AnimationExtension::PlayFromStartAsync(Model().Animation, _showing.HideKey);
  }
  if (_showing.Stash->HavePacks()) {
    HandOverPacks();
    IsOpeningPacks = true;
    _popupManager.AddOverPopup(std::make_unique<CollectionPackPopupExecutor>(_packScreen, 10, PopupTriggerEvent::Any));
  }
  CompleteCollect();
}

void RewardScreen::HandOverPacks() {
  _packScreen.Init(_showing.Stash->CollectionItemPackResults(), [self = ServiceRef(*this)] {
    if (self) self->IsOpeningPacks = false;
  });
}

Awaiter<> RewardScreen::ShowAward(const Shared::IAwardResult& award, Showing showing,
                                  std::function<void(BasePopupExecutor&)> onQueued) {
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(award, IconSettings());
  if (stash->StashCount() == 0) co_return;
  showing.Stash = stash;
  auto popup = std::make_unique<Executor>(*this, std::move(showing));
  BasePopupExecutor& queued = *popup;
  const Awaiter<> shown = popup->WaitCompletion();
  _popupManager.AddOverPopup(std::move(popup));
  // The manager of a session that ends drops it.
  if (shown.IsAbandoned()) co_return;
  if (onQueued) onQueued(queued);
  co_await shown;
  while (IsOpeningPacks) co_await Engine::NextFrame();
}

Awaiter<> RewardScreen::Executor::ExecuteInternal(PopupTriggerEvent) {
  // Somebody may be showing it without the queue.
  co_await _viewModel.WaitUntilHidden();
  _viewModel.Setup(std::move(_showing));
  _viewModel.Show();
  co_await _viewModel.WaitUntilHidden();
}

}  // namespace Zendrik::Game
