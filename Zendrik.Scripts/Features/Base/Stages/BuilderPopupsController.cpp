#include "Zendrik.Scripts/Features/Base/Stages/BuilderPopupsController.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuilderSceneCardsModel.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/Stages/IMineLevelUp.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

const Services<BuilderPopupsController> services;

BuilderPopupsController::BuilderPopupsController(Shared::IUser& user, ClientData& clientData,
                                                 BuilderSceneProvider& scene, BuilderSceneCardsModel& cards,
                                                 BuilderScreenUIPresenter& screen, PopupManager& popups,
                                                 EventRewardScreenViewModel& rewardScreen, IMineLevelUp& mine,
                                                 TrophyCongratulationsPopupUIPresenter& trophyPopup,
                                                 IUIStatePopupFilter& filter)
    : _user(user),
      _clientData(clientData),
      _scene(scene),
      _cards(cards),
      _screen(screen),
      _popups(popups),
      _rewardScreen(rewardScreen),
      _mine(mine),
      _trophyPopup(trophyPopup),
      _filter(filter) {}

Awaiter<> BuilderPopupsController::ScopeStartAsync(CancellationToken) {
  // Remember the level that the mine has now. ShowLevelUp tells the player about each higher level. Level 1 is never
  // announced.
  _shownLevel = std::max<std::int64_t>(_user.GetCounter("afk_rewards_level").Amount(), 1);

  // During the live event "base rush", an upgrade can bring a prize. The player gets it at once, but only sees it when
  // the stage is finished, so remember it until then. If the event ends before, the prize isn't shown any more.
  for (BaseRushEventModel* rush : _clientData.EventsData.GetOfType<BaseRushEventModel>()) {
    Listen(rush->Event.Quest.OnAward,
           [this](auto&, const Shared::SharedAwardResult& award) { _baseRushAward = award; });
    Listen(rush->OnStateChanged, [this](auto&, bool isActive) {
      if (!isActive) _baseRushAward.reset();
    });
  }
  co_return;
}

void BuilderPopupsController::Dispose() {
  ClearBindings();
}

// The player can't leave the base before they have seen everything (needWait).
void BuilderPopupsController::AddPopupsToSequence() {
  _scene.Root()->Animations->Enqueue<AwaitTaskScenario>([this](CancellationToken token) { return ShowPopups(token); },
                                                        /*needWait=*/true);
}

Awaiter<> BuilderPopupsController::ShowPopups(CancellationToken token) {
  // Wait until other popups are closed, because TryExecute does nothing while one is open.
  while (_popups.IsExecutingPopups()) co_await Engine::NextFrame(token);

  // The popup that is added last is shown first.
  AddPopup(&BuilderPopupsController::ShowCompletionReward);
  AddPopup(&BuilderPopupsController::ShowBaseRushReward);
  AddPopup(&BuilderPopupsController::ShowLevelUp);
  co_await _popups.TryExecute(PopupTriggerEvent::BuilderCompleteAnimation);

  // ShowRewardScreen may have hidden the base's screen. Show it again, unless the player has left the base meanwhile.
  const bool hasHiddenScreen = std::exchange(_hasHiddenScreen, false);
  if (hasHiddenScreen && !token.IsCancelled()) ShowScreenAgain();
}

void BuilderPopupsController::ShowScreenAgain() {
  const bool isAllowed = _filter.CanHandle(typeid(BuilderScreenUIPresenter));
  if (!isAllowed) return;  // a lesson keeps the screen hidden
  _screen.ShowView(/*useAnimation=*/false);
  _screen.ForceShowCards(/*useAnimation=*/true);
}

// No other popup may cover this one (overLocked).
void BuilderPopupsController::AddPopup(Awaiter<> (BuilderPopupsController::*show)()) {
  _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>([=, this](auto) { return (this->*show)(); },
                                                            /*sortIndex=*/1,
                                                            PopupTriggerEvent::BuilderCompleteAnimation,
                                                            /*overLocked=*/true));
}

// A finished stage of the base raises the level of the mine.
Awaiter<> BuilderPopupsController::ShowLevelUp() {
  const std::int64_t level = _user.GetCounter("afk_rewards_level").Amount();
  const std::int64_t lastLevel = std::exchange(_shownLevel, level);
  if (lastLevel < level) co_await _mine.ShowLevel();

  // If the player has also reached a power goal, a popup congratulates them. It has waited until the mine's level was
  // shown, and can come now.
  _trophyPopup.CompleteOrderedProcess();
}

Awaiter<> BuilderPopupsController::ShowBaseRushReward() {
  const Shared::SharedAwardResult award = std::exchange(_baseRushAward, nullptr);
  if (!award) co_return;

  // `stash` is the list of prizes for the reward screen. It also loads their pictures.
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(*award, _rewardScreen.IconSettings());
  // Despite its name, SetupTournamentAsync is for any event whose name belongs below the title.
  co_await _rewardScreen.SetupTournamentAsync("mini_event_base_rush", stash, "mini_event_milestone_title");
  co_await ShowRewardScreen();
}

// RewardToShowInBuilder has kept the reward of the last upgrade while the scene celebrated the finished stage.
Awaiter<> BuilderPopupsController::ShowCompletionReward() {
  ClientAwardData& held = _clientData.RewardToShowInBuilder;
  if (held.IsEmpty() || !_scene.Root()) co_return;

  // Read these values now, because the base may be unloaded while the pictures of the reward are being loaded.
  const std::string baseName = _scene.Root()->BuilderViewDescription->Name;
  const bool isBaseFinished = !_cards.GetNextBuilding();
  const char* const event = isBaseFinished ? "builder_complete_event" : "build_complete_event";  // selects the title
  const bool hasRewards = !UniversalRewardsHelper::GetBuildingUniversalRewards(held.GetAward()).empty();

  // `stash` is what the reward screen shows: a list of the rewards with their pictures.
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(held.GetAward(), _rewardScreen.IconSettings());

  // Every stage should bring a reward. If this one doesn't, the configuration is wrong.
  if (!hasRewards) {
    held.Dispose();
    co_return Engine::Logger::LogError("Trying to show building universal rewards, but has 0 rewards");
  }

  co_await _rewardScreen.SetupAsync(event, stash, baseName);
  const Awaiter<> collected = ShowRewardScreen();
  held.Dispose();  // the reward is on the screen now, so it doesn't have to be kept any more
  co_await collected;
}

// ShowPopups brings the base's screen back later.
Awaiter<> BuilderPopupsController::ShowRewardScreen() {
  if (_screen.ViewIsShowed().Value()) _hasHiddenScreen = true;
  _screen.HideView(/*useAnimation=*/false);
  _rewardScreen.Show();
  co_await _rewardScreen.WaitUntilHidden();
}

}  // namespace Zendrik::Game
