#include "Zendrik.Scripts/Features/Rewards/Screen/BaseUniversalRewardScreen.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Input/Input.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/SortingRewardStashUtility.h"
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
  OnCommand(Model().SkipAnimation, [this] { OnTap(); });
  OnCommand(Model().ShowContent, [this] { CreateRewardsViews(); });
  OnCommand(Model().HideComplete, [this] { RemoveItemViews(); });
  if (const auto& button = Model().IsActiveAutoCollectButton.Value()) button->Interactable.AddFlag(_canCollectEarly);
  RewindShowClip();
}

void RewardScreen::HandleInstanceRelease() {
  RemoveItemViews();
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
  RemoveItemViews();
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

void RewardScreen::Hide(Completion completion) {
  if (!_showing.AnimateCollect) RemoveItemViews();
  BlurSingletonViewModel::Hide(std::move(completion));
}

// However the showing ends: by a hide, a release or a failed load. The counters have counted this prize in by the time
// that the next one comes up.
Awaiter<> RewardScreen::HoldCurrencies() {
  co_await WaitUntilHidden();
  Feedback().GlobalCurrencyFlag.RemoveFlag(_flag);
  if (Feedback().GlobalCurrencyFlag.Value()) Feedback().ShowIntermediateValue.Call();
  const auto isShown = [this] { return IsShowed() || IsShowPending(); };
  while (InstanceIsActive() && !isShown()) co_await Engine::NextFrame();
  if (!isShown()) RemoveItemViews();
}

// Nothing of one showing may reach into the next.
void RewardScreen::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (isShowed) return;
  StopCountdown();
  _chains.clear();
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
  CreateRewardsViews();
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

// The items come

void RewardScreen::CreateRewardsViews() {
  if (_isShowComplete || _isCollected || !IsShowed()) return;
  _isShowComplete.emplace();
  const StashItems& items = _showing.Stash->GetStash();
  const std::vector<RewardParentType> parents = SortingRewardStashUtility::GetParentForItems(items);
  const RewardRows rows{Model().UniqueRewardContent, Model().CounterRewardContent, Model().CardsRewardContent};
  for (std::size_t i = 0; i < items.size(); ++i) {
    _rewardItemViews.push_back(CreateRewardView(items[i], parents[i], rows, _audioManager));
  }
  _whileShown.Start(ShowRewards());
}

Awaiter<> RewardScreen::ShowRewards() {
  std::vector<Awaiter<bool>> loads;
  for (const auto& item : _rewardItemViews) loads.push_back(item->CreateInstanceIfRequiredAsync());
  co_await Framework::AllOf(std::move(loads));
  HideEmptyRows({Model().UniqueRewardContent, Model().CounterRewardContent, Model().CardsRewardContent});
  if (const auto& layout = Model().RecalculateLayout.Value()) layout->Rebuild();
  co_await Engine::NextFrame();
  if (_rewardItemViews.empty()) co_return Hide();

  for (const auto& item : _rewardItemViews) {
    _chains.push_back(item->AppearAction.Listen(On<&RewardScreen::ShowNextItem>(this)));
  }
  _areItemsComing = true;
  _rewardItemViews.front()->Show();
  if (_showing.Stash->HavePacks()) HandOverPacks();
}

void RewardScreen::ShowNextItem() {
  if (!_areItemsComing) return;
  if (_currentShowIndex + 1 == _rewardItemViews.size() || _currentShowIndex >= MAX_SHOW_ANIMATED_ITEMS) {
    return SkipShowAnimation();
  }
  _rewardItemViews[++_currentShowIndex]->Show();
}

void RewardScreen::OnTap() {
  if (_areItemsComing || !_isShowComplete) return SkipShowAnimation();
  const auto& items = Model().RecalculateLayout.Value();
  const Vector2 finger = Engine::Input::Actions().Finger0Position.Value();
  const bool isOnItems = items && items->Owner().Find<Engine::Rectangle>()->ContainsScreenPoint(finger);
  if (!isOnItems && Engine::Time::Now() >= _countedAt) Collect();
}

void RewardScreen::SkipShowAnimation() {
  if (!std::exchange(_areItemsComing, false)) return;
  _countedAt = Engine::Time::Now() + IRewardItemView::DEFAULT_DURATION;
  while (_currentShowIndex + 1 < _rewardItemViews.size()) _rewardItemViews[++_currentShowIndex]->ShowInstantly();
  _isShowComplete->Complete();
}

// They go

void RewardScreen::Collect() {
  StopCountdown();
  if (_isShowComplete && IsShowed()) _whileShown.Start(CollectWhenShown());
}

Awaiter<> RewardScreen::CollectWhenShown() {
  const bool isRepeated = std::exchange(_isCollected, true);
  co_await _isShowComplete->GetAwaiter();
  // Out of the call of the last item, which is about to be removed.
  co_await Engine::NextFrame();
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

Awaiter<> RewardScreen::HideRewardViews() {
  const Awaiter<> gone = _isHideComplete.emplace().GetAwaiter();
  for (const auto& item : _rewardItemViews) ChainHides(*item, item == _rewardItemViews.front());
  _rewardItemViews.back()->HideAnimation();
  co_await gone;
  co_await Engine::NextFrame();
}

void RewardScreen::HideNextAfter(Framework::Event<>& event) {
  _chains.push_back(event.Listen(On<&RewardScreen::HideNextItem>(this)));
}

void RewardScreen::EndHideAfter(Framework::Event<>& event) {
  _chains.push_back(event.Listen(On<&RewardScreen::AfterHideLastItem>(this)));
}

void RewardScreen::HideNextItem() {
  if (_currentShowIndex > 0) _rewardItemViews[--_currentShowIndex]->HideAnimation();
}

void RewardScreen::AfterHideLastItem() {
  _chains.clear();
  _isHideComplete->Complete();
}

void RewardScreen::SkipHideAnimation() {
  if (!_isHideComplete || _isHideComplete->IsCompleted()) return;
  for (std::size_t i = SkipSparesFirstItem() ? 1 : 0; i < _rewardItemViews.size(); ++i) {
    _rewardItemViews[i]->HideInstantly();
  }
  AfterHideLastItem();
}

void RewardScreen::RemoveItemViews() {
  _chains.clear();
  _areItemsComing = false;
  _currentShowIndex = 0;
  _isShowComplete.reset();
  _isHideComplete.reset();
  for (const auto& item : std::exchange(_rewardItemViews, {})) item->Dispose();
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
