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
  OnCommand(Model().ShowRewards, [this] { _areRewardsDue = true; });  // the animation raises it
}

void CompletedScreen::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (isShowed) return _uiCommander.AddInteractableFlagToPathUIButtons(_blockUI, BlockedByCollection);
  _uiCommander.RemoveInteractableFlagFromPathUIButtons(_blockUI, BlockedByCollection);
  _closing.Stop();
  Clear();
}

// Stops showing the present collection.
void CompletedScreen::Clear() {
  _claimed = true;  // from now on, the button does nothing
  StopCountdown();
  _presentation.Stop();
  _chain.clear();  // these subscriptions let each reward appear after the one before it
  for (const auto& item : std::exchange(_rewards, {})) item->Dispose();
}

void CompletedScreen::Setup(std::vector<CompletedCollection> collections) {
  if (!IsShowed()) return;  // it may have been hidden again
  _queue.assign(collections.begin(), collections.end());
  StartNext();
}

void CompletedScreen::StartNext() {
  if (_queue.empty()) return Hide();
  Clear();
  const CompletedCollection completed = std::move(_queue.front());
  _queue.pop_front();

  // The card that the player has found last seems to be missing at first. StartAnimations then adds it.
  ShowCards(*completed.Collection);
  const Ref<CollectionItemPanel> lastCollected = FindTileOfLastCard(completed);
  if (lastCollected) lastCollected->ShowAsMissing();

  _award = MakeClaimAction(*completed.Collection);  // null if the player can't claim the reward now
  _claimed = false;                                 // from now on, the player can press "Collect"
  _areRewardsDue = false;  // SetupRewards waits until an animation in StartAnimations sets this to true

  // These functions run at the same time.
  _presentation.Start(SetupStage(completed.Collection->Id()));  // shows where the cards are found
  if (_award) _presentation.Start(SetupRewards());
  _presentation.Start(StartAnimations(lastCollected));
}

void CompletedScreen::ShowCards(const Shared::CollectionDescription& collection) const {
  const std::vector<std::string>& cards = collection.Items;
  const std::vector<Ref<CollectionItemPanel>>& tiles = Model().PanelsRoot;
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    const bool hasCard = i < cards.size();
    tiles[i]->Owner().SetActive(hasCard);
    if (!hasCard) continue;

    const Shared::CollectionItemData& card = _user.GetCollectionItem(cards[i]);
    tiles[i]->SetCard(card.Description);
    tiles[i]->SetCount(card.Collected.Value(), /*needed=*/"1");  // as in "1/1"
    tiles[i]->SetCollectionComplete(true);
  }
}

// The last card isn't known if the player found it before the game was last started.
Ref<CollectionItemPanel> CompletedScreen::FindTileOfLastCard(const CompletedCollection& completed) const {
  const bool isKnown = !completed.Cards.empty();
  if (!isKnown) return {};

  const Shared::CollectionItemDescription* const lastCard = completed.Cards.back();
  const std::vector<std::string>& cards = completed.Collection->Items;
  const std::vector<Ref<CollectionItemPanel>>& tiles = Model().PanelsRoot;
  for (std::size_t i = 0; i < std::min(cards.size(), tiles.size()); ++i) {
    if (&_user.GetCollectionItem(cards[i]).Description == lastCard) return tiles[i];
  }
  return {};
}

// Gives the player the reward of the collection, and returns it.
Shared::SharedAwardResult CompletedScreen::MakeClaimAction(const Shared::CollectionDescription& collection) {
  Shared::IMakeResult made = _user.Metadata().Actions.Get(collection.ClaimAction).Make(_user);
  if (made.IsRight()) return std::move(made.AsRight().AwardResult);

  const bool isRequirementMet = made.AsLeft().CheckRequirement.IsRight();
  const char* const reason = isRequirementMet ? "Its price is not paid" : "Its requirement is not met";
  Engine::Logger::LogError(
      fmt::format("Attempt claim collection {0}, but receive error. {1}", collection.Id(), reason));
  return nullptr;
}

// Shows where the cards of this collection are found.
Awaiter<> CompletedScreen::SetupStage(std::string collectionId) {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionViewDescription>(collectionId);
  Model().Stage.SetValue(WithStages("stage_title", *look));
}

Awaiter<> CompletedScreen::SetupRewards() {
  UniversalCompleteRewardStash stash;  // turns the reward into a list of items with icons
  co_await stash.InitializeStash(*_award, {});
  for (const ItemStashReward& item : stash.GetStash()) {
    auto& view = *_rewards.emplace_back(
        std::make_unique<UniversalUniqueRewardItemCounterViewModel>(Model().RewardsRoot, _audioManager));
    view.Setup(item.Icon, item.Value, item.CardsAmount, item.Rarity);
    co_await view.CreateInstanceIfRequiredAsync();
  }

  // Let each reward appear after the one before it. Open does the same as Show.
  for (std::size_t i = 1; i < _rewards.size(); ++i) {
    BindingViewModel* const next = _rewards[i].get();
    _chain.push_back(_rewards[i - 1]->AppearAction.Listen(On<&BindingViewModel::Open>(next)));
  }

  // Wait until the animation in StartAnimations has reached the moment when the rewards have to appear.
  while (!_areRewardsDue) co_await Engine::NextFrame();
  if (!_rewards.empty()) _rewards.front()->Show();
}

// During auto roll, the rewards are collected after some seconds without a click.
Awaiter<> CompletedScreen::StartAnimations(Ref<CollectionItemPanel> lastCollected) {
  const bool isAutoCollect = _clientData.IsAutoDiceRoll.Value();
  Model().AutoCloseProgress.SetValue(0);
  Model().CollectStateGroup.SetValue(isAutoCollect);  // chooses the button: with or without a countdown

  // This animation may have been played for the previous collection, so reset it first.
  AnimationExtension::Reset(*Model().Animation.Value(), AWARD_ANIMATION_KEY);
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, OPEN_ANIMATION_KEY);
  if (lastCollected) co_await _presentation.Own(lastCollected->PlayCollectedAnimation());

  // This animation raises a command (ShowRewards), at which SetupRewards lets the rewards appear.
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, AWARD_ANIMATION_KEY);
  if (isAutoCollect) StartCountdown();
}

void CompletedScreen::StartCountdown() {
  // AutoCollect goes on calling showProgress even after the countdown has been cancelled. These calls must not change
  // the progress bar, because the screen may already show the next collection.
  const CancellationToken token = _autoCollect.Token();
  const auto showProgress = [this, token](float progress) {
    if (!token.IsCancelled()) Model().AutoCloseProgress.SetValue(progress);
  };
  ProgressHelper::AutoCollect(showProgress, [this] { OnClaimButtonClicked(); }, Model().AutoCollectSeconds, token);
}

// Also called for the back key, and when the countdown of auto roll is over.
void CompletedScreen::OnClaimButtonClicked() {
  if (_claimed) return;
  _claimed = true;
  StopCountdown();
  _presentation.Stop();
  _closing.Start(CloseAndContinue());
}

// The player has the reward already. Only now does the character on the board react to it.
Awaiter<> CompletedScreen::CloseAndContinue() {
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, CLOSE_ANIMATION_KEY);
  const PathSceneRoot* const scene = _pathSceneProvider.Root();
  const Shared::SharedAwardResult award = std::exchange(_award, nullptr);
  if (award && scene) scene->Character->ApplyReward(award, RewardSource::Collections);
  StartNext();
}

}  // namespace Zendrik::Game
