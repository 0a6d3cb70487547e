#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentReward.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Tournaments/TournamentRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/StashExtensions.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {
const Services<TournamentRewardViewModel, TournamentController> services;

// `award` is what the player has got by claiming the prize.
PackResults PacksInPrize(const Shared::IAwardResult& award) {
  const auto* const prize = dynamic_cast<const Shared::ApplyTournamentReward::Result*>(&award);
  if (!prize) {
    Engine::Logger::LogError("Expected Result but was " + Framework::TypeName(typeid(award)));
    return {};
  }
  PackResults packs;
  for (const auto* pack : UniversalRewardsHelper::GetCollectionPackRewards(*prize->InnerAward)) packs.push_back(*pack);
  return packs;
}

// A PopupTriggerEvent lists the moments at which a popup may come up.
bool Includes(PopupTriggerEvent all, PopupTriggerEvent some) {
  return (all | some) == all;
}

}  // namespace

void TournamentRewardModel::DeclareFields(Framework::Fields<TournamentRewardModel> fields) {
  using Self = TournamentRewardModel;
  MembersAfter<TournamentListModel, &Self::IsActive, &Self::Banner, &Self::TournamentName, &Self::PlaceNumber,
               &Self::PlaceStateGroup, &Self::RewardPanel, &Self::Animation, &Self::Accept, &Self::ShowClipEvent,
               &Self::OpenRewards>()(fields);
}

TournamentRewardViewModel::TournamentRewardViewModel(BlurController& blur, Shared::IUser& user, AudioManager& audio,
                                                     PopupManager& popups, AnalyticsModel& analytics, UIManager& hud,
                                                     ICollectionPackScreen& packScreen)
    : BlurSingletonViewModel(blur),
      _user(user),
      _audio(audio),
      _popups(popups),
      _analytics(analytics),
      _packScreen(packScreen) {
  hud.Add(Views::TournamentReward, *this);
}

TournamentRewardViewModel::~TournamentRewardViewModel() = default;

Awaiter<> TournamentRewardViewModel::ShowReward(TournamentEventModel& event, const TournamentEventView& view) {
  const Ref<Engine::Sprite> banner = co_await _spriteLoader.LoadAssetAsync(view.Banner);
  const Ref<Engine::Sprite> score = co_await _spriteLoader.LoadAssetAsync(view.ScoreIcon);

  // If the window was closed just now, its old view may still be there, and shows old results. Create a new view.
  ReleaseInstanceIfRequired();
  co_await CreateInstanceIfRequiredAsync();
  const Shared::TournamentData* const leaderboard = event.TournamentData();  // null if the prize was already claimed
  if (!leaderboard || !HasTemplateInstance()) co_return;

  Model().Banner.SetValue(banner);
  Model().TournamentName.SetValue(Translate(view.Name));
  _usersListController = std::make_unique<TournamentScreenPinnedUsersListController>(Model(), _user, *leaderboard);

  const int place = leaderboard->PlaceNumber.Value() + 1;  // PlaceNumber is 0 for the first place
  // Show calls this function when the window has appeared, but also if it is closed before.
  Show([this, &event, place, score] {
    if (IsShowed()) _showing.Start(Present(event.Tournament, place, score));
  });
  _analytics.SendScreenSwitch("tournament_reward_popup");

  co_await WaitUntilHidden();
  if (_rewardItemsPanel) _rewardItemsPanel->Stop();  // the prize may still be appearing
}

Awaiter<> TournamentRewardViewModel::UntilRaised(const VoidCommandAsset& command) {
  Framework::Deferred<> raised;
  auto complete = [&] { raised.Complete(); };
  const Subscription listening = command.Listen(On(complete));
  co_await raised.GetAwaiter();
}

// First the leaderboard appears, and then the player's place with the prize. `_showing` ends this if the window closes.
Awaiter<> TournamentRewardViewModel::Present(const Shared::TournamentDescription& tournament, int place,
                                             Ref<Engine::Sprite> scoreIcon) {
  // Nothing appears yet.
  co_await _usersListController->Activate(scoreIcon, /*isAnimated=*/true);
  co_await _showing.Own(InitializeStash(TournamentShared::GetReward(tournament, place)));

  // This clip raises ShowClipEvent when the leaderboard should appear, and OpenRewards when the prize should. Begin to
  // wait for both before the clip starts, so that neither is missed.
  const Awaiter<> listIsDue = _showing.Own(UntilRaised(Model().ShowClipEvent));
  const Awaiter<> prizeIsDue = _showing.Own(UntilRaised(Model().OpenRewards));
  AnimationExtension::PlayFromStart(*Model().Animation.Value(), "TournamentReward_show");
  co_await listIsDue;
  _usersListController->AnimateUsersListShow();
  co_await prizeIsDue;
  co_await Engine::NextFrame();  // no other clip can be started while this one is still raising OpenRewards
  ShowPrize(place);

  co_await _showing.Own(UntilRaised(Model().Accept));  // the button that claims the prize
  co_await _showing.Own(Claim(tournament));
}

// Shows the player's place in the tournament, and the prize for it, which InitializeStash has put into _stash.
void TournamentRewardViewModel::ShowPrize(int place) {
  // The first three places look different from all others.
  Model().PlaceStateGroup.SetValue(static_cast<int>(TournamentShared::GetPlaceState(place)));
  Model().PlaceNumber.SetValue(std::to_string(place));
  AnimationExtension::PlayFromStart(*Model().Animation.Value(), "TournamentReward_reward");
  _rewardItemsPanel = std::make_unique<RewardItemsPanelModelViewModel>(*Model().RewardPanel.Value(), _audio);
  Forget(_rewardItemsPanel->CreateRewardsViews(_stash));
}

// Fills _stash, from which the window shows the prize: this loads an icon for each part. `_showing` ends the loading if
// the window closes.
Awaiter<> TournamentRewardViewModel::InitializeStash(const Shared::Reward& reward) {
  using namespace StashExtensions;
  _stash.clear();
  for (const Shared::Reward* part : Shared::GetDueParts(reward, _user)) {
    if (const auto* const boost = dynamic_cast<const Shared::MiniEventReward*>(part)) {
      co_await _showing.Own(AddMiniEventToStash(_stash, _spriteLoader, boost->EventId));
    } else if (const auto* const counter = dynamic_cast<const Shared::CounterReward*>(part)) {
      if (counter->Amount->IsDrawn()) continue;
      co_await _showing.Own(AddCounterToStash(_stash, _user, *counter, IconSizeType::Large));
    } else if (const auto* const pack = dynamic_cast<const Shared::CollectionItemsPackReward*>(part)) {
      co_await _showing.Own(AddPackToStash(_stash, _user, *pack, IconSizeType::Large));
    }
  }
}

// If the prize can't be claimed any more, the window closes as well.
Awaiter<> TournamentRewardViewModel::Claim(const Shared::TournamentDescription& tournament) {
  const Shared::IMakeResult made = _user.Metadata().Actions.Get(tournament.CompleteAction).Make(_user);
  if (made.IsRight()) {
    const PackResults packs = PacksInPrize(*made.AsRight().AwardResult);
    if (!packs.empty()) QueuePackScreen(packs);  // the player opens packs of cards on a screen of their own
    if (_rewardItemsPanel) co_await _rewardItemsPanel->HideRewardViews();
  }
  Hide();
}

// The player opens the packs when the window with the prize is closed.
void TournamentRewardViewModel::QueuePackScreen(const PackResults& packs) {
  _packScreen.Init(packs, /*onAllOpened=*/[] {});
  _popups.AddOverPopup(
      std::make_unique<CollectionPackPopupExecutor>(_packScreen, /*sortIndex=*/1, PopupTriggerEvent::Any));
}

void TournamentRewardViewModel::HandleInstanceRelease() {
  _showing.Stop();
  _usersListController = nullptr;
  _rewardItemsPanel = nullptr;
}

// A tournament may have ended while the player was away. The window with the prize comes up when the board is at rest.
Awaiter<> TournamentController::ScopeStartAsync(CancellationToken) {
  using enum PopupTriggerEvent;
  for (TournamentEventModel* event : _clientData.EventsData.GetOfType<TournamentEventModel>()) {
    _bindings.Listen(event->TournamentDataChanged,
                     [this](TournamentEventModel& changed) { TryShowTournamentReward(changed, PathIdle); });
    TryShowTournamentReward(*event, PathIdle);
  }
  co_return;
}

bool TournamentController::CanClaim(const TournamentEventModel& event) const {
  const Shared::TournamentData* const entry = event.TournamentData();
  // PlaceNumber is -1 until the server has written the standings.
  return entry && entry->IsFinished.Value() && entry->PlaceNumber.Value() >= 0 &&
         _user.Metadata().Actions.Get(event.Tournament.CompleteAction).Check(_user).IsRight();
}

bool TournamentController::TryShowTournamentReward(TournamentEventModel& event, PopupTriggerEvent trigger) {
  if (!CanClaim(event)) return false;

  // The window with the prize may already be in the queue of popups. Then this is when it may open. Otherwise, it is
  // None.
  PopupTriggerEvent& queuedTrigger = _queuedTriggers[&event];
  const bool isQueuedForTrigger = Includes(queuedTrigger, trigger);
  if (isQueuedForTrigger) return true;

  // For example, the window waits until the board is at rest, and now the player taps the icon, which should open it at
  // once. The trigger of a popup can't be changed, so queue a second one. The first one then shows nothing (see Run).
  queuedTrigger = trigger;
  const auto run = [this, &event, trigger](PopupTriggerEvent) { return Run(event, trigger); };
  _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>(run, /*sortIndex=*/10, trigger, /*overLocked=*/true));
  return true;
}

// Called when all popups that come before this one are closed.
Awaiter<> TournamentController::Run(TournamentEventModel& event, PopupTriggerEvent trigger) {
  // If the player has tapped the tournament's icon while this popup was waiting, a second one was queued, which can
  // open at once. The window must come only once, so the popup that was queued last shows it. _queuedTriggers holds its
  // trigger, or None if the window has already been closed.
  const bool isNewest = _queuedTriggers[&event] == trigger;
  if (!isNewest) co_return;

  const std::int64_t round = event.TournamentDataIndex();
  try {
    const auto* const view = co_await LoadEventView<TournamentEventView>(event.Id());
    // The player may have claimed the prize since this popup was queued.
    if (CanClaim(event)) co_await _screen.ShowReward(event, *view);
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  _queuedTriggers.erase(&event);  // also after an error, so that the window can be queued again

  // Once the prize of this round is claimed, that of the next one may be waiting.
  if (event.TournamentDataIndex() != round) TryShowTournamentReward(event, PopupTriggerEvent::PathIdle);
}

}  // namespace Zendrik::Game
