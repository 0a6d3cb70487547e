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
  _shownLevel = std::max<std::int64_t>(_user.GetCounter("afk_rewards_level").Amount(), 1);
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

void BuilderPopupsController::AddPopupsToSequence() {
  _scene.Root()->Animations->Enqueue<AwaitTaskScenario>([this](CancellationToken token) { return ShowPopups(token); },
                                                        true);
}

Awaiter<> BuilderPopupsController::ShowPopups(CancellationToken token) {
  constexpr auto Trigger = PopupTriggerEvent::BuilderCompleteAnimation;
  // A trigger is lost while others run.
  while (_popups.IsExecutingPopups()) co_await Engine::NextFrame(token);
  // The last comes first.
  using Self = BuilderPopupsController;
  for (const auto show : {&Self::ShowCompletionReward, &Self::ShowBaseRushReward, &Self::ShowLevelUp}) {
    _popups.AddRootPopup(
        std::make_unique<SimpleTaskExecutor>([=, this](auto) { return (this->*show)(); }, 1, Trigger, true));
  }
  co_await _popups.TryExecute(Trigger);
  if (!std::exchange(_hasHiddenScreen, false) || token.IsCancelled()) co_return;
  if (!_filter.CanHandle(typeid(BuilderScreenUIPresenter))) co_return;
  _screen.ShowView(false);
  _screen.ForceShowCards(true);
}

Awaiter<> BuilderPopupsController::ShowLevelUp() {
  const std::int64_t level = _user.GetCounter("afk_rewards_level").Amount();
  if (std::exchange(_shownLevel, level) < level) co_await _mine.ShowLevel();
  // What the stage has reached on the trophy road comes next.
  _trophyPopup.CompleteOrderedProcess();
}

Awaiter<> BuilderPopupsController::ShowBaseRushReward() {
  const Shared::SharedAwardResult award = std::exchange(_baseRushAward, nullptr);
  if (!award) co_return;
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(*award, _rewardScreen.IconSettings());
  co_await _rewardScreen.SetupTournamentAsync("mini_event_base_rush", stash, "mini_event_milestone_title");
  co_await ShowRewardScreen();
}

Awaiter<> BuilderPopupsController::ShowCompletionReward() {
  ClientAwardData& held = _clientData.RewardToShowInBuilder;
  if (held.IsEmpty() || !_scene.Root()) co_return;
  const std::string label = _scene.Root()->BuilderViewDescription->Name;
  const char* const event = _cards.GetNextBuilding() ? "build_complete_event" : "builder_complete_event";
  const bool hasRewards = !UniversalRewardsHelper::GetBuildingUniversalRewards(held.GetAward()).empty();
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(held.GetAward(), _rewardScreen.IconSettings());
  if (!hasRewards) {
    held.Dispose();
    co_return Engine::Logger::LogError("Trying to show building universal rewards, but has 0 rewards");
  }
  co_await _rewardScreen.SetupAsync(event, stash, label);
  const Awaiter<> collected = ShowRewardScreen();
  held.Dispose();  // the screen holds the counters by now
  co_await collected;
}

Awaiter<> BuilderPopupsController::ShowRewardScreen() {
  _hasHiddenScreen |= _screen.ViewIsShowed().Value();
  _screen.HideView(false);
  _rewardScreen.Show();
  co_await _rewardScreen.WaitUntilHidden();
}

}  // namespace Zendrik::Game
