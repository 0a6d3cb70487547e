#include "Zendrik.Scripts/Features/Albums/Repeating/CompletedCollectionScreen.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

namespace {

using CompletedScreen = ItemCollectionRewardScreenViewModel;

constexpr const char* OPEN_ANIMATION_KEY = "ItemCollection_Reward_OpenWindow_start";
constexpr const char* AWARD_ANIMATION_KEY = "ItemCollection_Reward_OpenWindow_award";
constexpr const char* CLOSE_ANIMATION_KEY = "ItemCollection_Reward_CloseWindow";
constexpr ButtonGroup BlockedByCollection = ButtonGroup::PathBottomPanel | ButtonGroup::GoButton;

const Services<CompletedScreen> services;

}  // namespace

void CompletedScreen::HandleInstanceCreation() {
  OnCommand(Model().Claim, [this] { OnClaimButtonClicked(); });
  OnCommand(Model().ShowRewards, [this] { _areRewardsDue = true; });
}

void CompletedScreen::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (isShowed) return _uiCommander.AddInteractableFlagToPathUIButtons(_blockUI, BlockedByCollection);
  _uiCommander.RemoveInteractableFlagFromPathUIButtons(_blockUI, BlockedByCollection);
  _claim.Stop();
  Clear();
}

void CompletedScreen::Clear() {
  _claimed = true;
  std::exchange(_autoCollect, {}).Cancel();
  _presentation.Stop();
  _chain.clear();
  for (const auto& item : std::exchange(_rewards, {})) item->Dispose();
}

void CompletedScreen::Setup(std::vector<CompletedCollection> collections) {
  if (!IsShowed()) return;
  _queue.assign(collections.begin(), collections.end());
  StartNext();
}

void CompletedScreen::StartNext() {
  if (_queue.empty()) return Hide();
  Clear();
  const CompletedCollection completed = std::move(_queue.front());
  _queue.pop_front();
  const Shared::CollectionDescription& collection = *completed.Collection;

  Ref<CollectionItemPanel> lastCollected;
  const std::vector<Ref<CollectionItemPanel>>& tiles = Model().PanelsRoot;
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    tiles[i]->Owner().SetActive(i < collection.Items.size());
    if (i >= collection.Items.size()) continue;
    const Shared::CollectionItemData& card = _user.GetCollectionItem(collection.Items[i]);
    tiles[i]->SetCard(card.Description);
    tiles[i]->SetCount(card.Collected.Value(), "1");
    tiles[i]->SetCollectionComplete(true);
    if (!completed.Cards.empty() && completed.Cards.back() == &card.Description) lastCollected = tiles[i];
  }
  if (lastCollected) lastCollected->ShowAsMissing();

  Shared::IMakeResult made = _user.Metadata().Actions.Get(collection.ClaimAction).Make(_user);
  _award = made.IsRight() ? std::move(made.AsRight().AwardResult) : nullptr;
  if (!_award) {
    Engine::Logger::LogError(
        fmt::format("Attempt claim collection {0}, but receive error. {1}", collection.Id(),
                    made.AsLeft().CheckRequirement.IsLeft() ? "Its requirement is not met" : "Its price is not paid"));
  }
  _claimed = _areRewardsDue = false;
  _presentation.Start(SetupStage(collection.Id()));
  if (_award) _presentation.Start(SetupRewards());
  _presentation.Start(StartAnimations(lastCollected));
}

Awaiter<> CompletedScreen::SetupStage(std::string collectionId) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<CollectionViewDescription>(collectionId);
  Model().Stage.SetValue(WithStages("stage_title", *look));
}

Awaiter<> CompletedScreen::SetupRewards() {
  UniversalCompleteRewardStash stash;
  co_await stash.InitializeStash(*_award, {});
  for (const ItemStashReward& item : stash.GetStash()) {
    auto& view = *_rewards.emplace_back(
        std::make_unique<UniversalUniqueRewardItemCounterViewModel>(Model().RewardsRoot, _audioManager));
    view.Setup(item.Icon, item.Value, item.CardsAmount, item.Rarity);
    co_await view.CreateInstanceIfRequiredAsync();
  }
  for (std::size_t i = 1; i < _rewards.size(); ++i) {
    _chain.push_back(_rewards[i - 1]->AppearAction.Listen(
        On<&BindingViewModel::Open>(static_cast<BindingViewModel*>(_rewards[i].get()))));
  }
  while (!_areRewardsDue) co_await Engine::NextFrame();
  if (!_rewards.empty()) _rewards.front()->Show();
}

Awaiter<> CompletedScreen::StartAnimations(Ref<CollectionItemPanel> lastCollected) {
  const bool isAutoCollect = _clientData.IsAutoDiceRoll.Value();
  Model().AutoCloseProgress.SetValue(0);
  Model().CollectStateGroup.SetValue(isAutoCollect);
  AnimationExtension::Reset(*Model().Animation.Value(), AWARD_ANIMATION_KEY);
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, OPEN_ANIMATION_KEY);
  if (lastCollected) co_await _presentation.Own(lastCollected->PlayCollectedAnimation());
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, AWARD_ANIMATION_KEY);
  if (!isAutoCollect) co_return;

  const CancellationToken token = _autoCollect.Token();
  const auto showProgress = [this, token](float progress) {
    if (!token.IsCancelled()) Model().AutoCloseProgress.SetValue(progress);
  };
  ProgressHelper::AutoCollect(showProgress, [this] { OnClaimButtonClicked(); }, Model().AutoCollectSeconds, token);
}

void CompletedScreen::OnClaimButtonClicked() {
  if (std::exchange(_claimed, true)) return;
  std::exchange(_autoCollect, {}).Cancel();
  _presentation.Stop();
  _claim.Start(Claim());
}

Awaiter<> CompletedScreen::Claim() {
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, CLOSE_ANIMATION_KEY);
  const PathSceneRoot* const scene = _pathSceneProvider.Root();
  if (const auto award = std::move(_award); award && scene)
    scene->Character->ApplyReward(award, RewardSource::Collections);
  StartNext();
}

}  // namespace Zendrik::Game
