#include "Zendrik.Scripts/Features/Base/Stages/BuilderPopupsController.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/Stages/IMineLevelUp.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

const Services<BuilderPopupsController> services;

namespace {

constexpr auto Celebrated = PopupTriggerEvent::BuilderCompleteAnimation;

// The first level is where it starts.
bool RaisesMine(const Shared::IAwardResult& award) {
  constexpr std::string_view mine[] = {"afk_rewards_level"};
  return std::ranges::any_of(UniversalRewardsHelper::GetCountersByFilter(award, mine), [](const auto* level) {
    return level->GetLongDiff() > 0 && level->GetLongValueNew() > 1;
  });
}

// What was paid in an earlier run, but not collected; null when there is nothing.
Shared::SharedAwardResult UntoldPrize(Shared::IUser& user) {
  constexpr std::pair<const char*, const char*> counters[] = {{"supply", "stage_untold"},
                                                              {"energy", "stage_untold_energy"}};
  auto prize = std::make_shared<Shared::ListAwardResult>();
  for (const auto& [counter, untold] : counters) {
    const std::int64_t amount = user.GetCounter(untold).Amount();
    if (amount == 0) continue;
    prize->Results.push_back(
        std::make_unique<Shared::CounterReward::Result::Long>(user.Metadata().Counters.Get(counter), 0, amount));
  }
  return prize->Results.empty() ? nullptr : prize;
}

// The building itself, which comes before all that stands in it.
SpriteReference PictureOfFinishedStage(Shared::IUser& user, const Shared::BuilderDescription& base,
                                       const BuilderViewDescription& look) {
  const std::optional<int> stage = Shared::TryGetLastCompletedBuildingGroup(user, base);
  for (const std::string& id : base.Buildings) {
    const BuildingView* const building = look.BuildingViews.TryGetView(id);
    if (building && user.GetBuilding(id).Description.Group == stage) return building->Icon;
  }
  return look.Icon;
}

}  // namespace

BuilderPopupsController::BuilderPopupsController(Shared::IUser& user, ClientData& clientData,
                                                 BuilderSceneProvider& scene, BuilderScreenUIPresenter& screen,
                                                 PopupManager& popups, IUIFeedbackContext& feedback,
                                                 EventRewardScreenViewModel& rewardScreen, IMineLevelUp& mine,
                                                 TrophyCongratulationsPopupUIPresenter& trophyPopup,
                                                 IUIStatePopupFilter& filter)
    : _user(user),
      _clientData(clientData),
      _scene(scene),
      _screen(screen),
      _popups(popups),
      _feedback(feedback),
      _rewardScreen(rewardScreen),
      _mine(mine),
      _trophyPopup(trophyPopup),
      _filter(filter) {}

Awaiter<> BuilderPopupsController::ScopeStartAsync(CancellationToken) {
  for (BaseRushEventModel* rush : _clientData.EventsData.GetOfType<BaseRushEventModel>()) {
    Listen(rush->Event.Quest.OnBeforeAward, [this](auto&) { _unseenOfBaseRush.emplace(_feedback); });
    Listen(rush->Event.Quest.OnAward, [this](auto&, const Shared::SharedAwardResult& award) {
      _baseRushAward = award;
      _unseenOfBaseRush->SetAward(*award);
      Queue(&BuilderPopupsController::ShowBaseRushAlone, PopupTriggerEvent::BuilderIdle | PopupTriggerEvent::AnyPath);
    });
    Listen(rush->OnStateChanged, [this](auto&, bool isActive) {
      if (isActive) return;
      _baseRushAward.reset();
      _unseenOfBaseRush.reset();
    });
  }
  Listen(_clientData.RewardToShowInBuilder.OnAwardChanged, [this](const Shared::IAwardResult& award) {
    _unseen.reset();
    if (_clientData.RewardToShowInBuilder.IsEmpty()) return;
    _unseen.emplace(_feedback).SetAward(award);
    _hasMineRisen |= RaisesMine(award);
    // On the road for whoever has left before the scene came to it. The last comes first.
    Queue(&BuilderPopupsController::ShowCompletionReward, Celebrated | PopupTriggerEvent::AnyPath);
    Queue(&BuilderPopupsController::ShowBaseRushReward, Celebrated | PopupTriggerEvent::AnyPath);
  });
  if (auto untold = UntoldPrize(_user)) _clientData.RewardToShowInBuilder.SetAward(std::move(untold));
  co_return;
}

void BuilderPopupsController::Dispose() {
  ClearBindings();
}

void BuilderPopupsController::AddPopupsToSequence() {
  _scene.Root()->Animations->Enqueue<AwaitTaskScenario>([this](CancellationToken token) { return ShowPopups(token); },
                                                        true);
}

void BuilderPopupsController::AddPrizeToSequence() {
  _scene.Root()->Animations->Enqueue<AwaitTaskScenario>([this](CancellationToken token) { return ShowPrize(token); },
                                                        true);
}

void BuilderPopupsController::Queue(Show show, PopupTriggerEvent moments) {
  _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>(
      [self = ServiceRef(*this), show](auto) { return self ? (self.Get()->*show)() : Framework::ToAsync(); }, 1,
      moments, true));
}

Awaiter<> BuilderPopupsController::ShowPopups(CancellationToken token) {
  // A trigger is lost while others run.
  while (_popups.IsExecutingPopups()) co_await Engine::NextFrame(token);
  // It comes first, and the prizes are waiting already.
  Queue(&BuilderPopupsController::ShowLevelUp, Celebrated);
  co_await _popups.TryExecute(Celebrated);

  // A trophy that the stage has brought comes last.
  _trophyPopup.CompleteOrderedProcess();
  co_await _popups.TryExecute(Celebrated);
  BringScreenBack(token);
}

Awaiter<> BuilderPopupsController::ShowPrize(CancellationToken token) {
  while (_popups.IsExecutingPopups()) co_await Engine::NextFrame(token);
  co_await _popups.TryExecute(Celebrated);
  BringScreenBack(token);
}

void BuilderPopupsController::BringScreenBack(const CancellationToken& token) {
  if (!std::exchange(_hasHiddenScreen, false) || token.IsCancelled()) return;
  if (!_filter.CanHandle(typeid(BuilderScreenUIPresenter))) return;
  _screen.ShowView(false);
  _screen.ForceShowCards(true);
}

Awaiter<> BuilderPopupsController::ShowLevelUp() {
  if (std::exchange(_hasMineRisen, false)) co_await _mine.ShowLevel();
}

Awaiter<> BuilderPopupsController::ShowBaseRushReward() {
  const Shared::SharedAwardResult award = std::exchange(_baseRushAward, nullptr);
  if (!award) co_return;
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(*award, _rewardScreen.IconSettings());
  co_await _rewardScreen.SetupTournamentAsync("mini_event_base_rush", stash, "mini_event_milestone_title");
  const Awaiter<> collected = ShowRewardScreen();
  _unseenOfBaseRush.reset();  // the screen holds the counters by now
  co_await collected;
}

// Between two stages. One that has ended brings it among its own.
Awaiter<> BuilderPopupsController::ShowBaseRushAlone() {
  if (!_baseRushAward || !_clientData.RewardToShowInBuilder.IsEmpty()) co_return;
  co_await ShowBaseRushReward();
  BringScreenBack({});
}

Awaiter<> BuilderPopupsController::ShowCompletionReward() {
  ClientAwardData& held = _clientData.RewardToShowInBuilder;
  if (held.IsEmpty()) co_return;
  if (UniversalRewardsHelper::GetBuildingUniversalRewards(held.GetAward()).empty()) {
    held.Dispose();
    co_return Engine::Logger::LogError("Trying to show building universal rewards, but has 0 rewards");
  }
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  co_await stash->InitializeStash(held.GetAward(), _rewardScreen.IconSettings());
  const Shared::BuilderDescription& base = Shared::GetCurrentBuilder(_user).Description;
  const char* const event =
      Shared::BuilderIsFinalGrade(_user, base) ? "builder_complete_event" : "build_complete_event";
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<BuilderViewDescription>(base.Id());
  const std::string name = look->Name;
  const SpriteReference picture = PictureOfFinishedStage(_user, base, *look);
  ViewDescriptionManager::Release(look);
  co_await _rewardScreen.SetupAsync(event, stash, name, picture);
  const Awaiter<> collected = ShowRewardScreen();
  held.Dispose();  // the screen holds the counters by now
  co_await collected;
  _user.Metadata().Actions.Get("tell_stage").Make(_user);
}

Awaiter<> BuilderPopupsController::ShowRewardScreen() {
  _hasHiddenScreen |= _screen.ViewIsShowed().Value();
  _screen.HideView(false);
  _rewardScreen.Show();
  co_await _rewardScreen.WaitUntilHidden();
}

}  // namespace Zendrik::Game
