// What the milestones of PvE events and tournaments have paid comes up on the event's reward screen. The counters of
// the HUD wait for that, as long as the player stays on the board or is away on an attack.

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

// Its flag ends with it, however it ends.
class MilestoneRewardsPopupExecutor : public BasePopupExecutor {
 public:
  struct Kind {
    int SortIndex;
    PopupTriggerEvent TriggerEvent;
    bool OverLocked;
    const char* TitleKey;
    bool IsSharedUntilShown;  // and not only by what one frame has paid
  };
  using Results = std::vector<Shared::SharedAwardResult>;

  // What is added to the results before its turn is shown too.
  MilestoneRewardsPopupExecutor(const Kind& kind, std::shared_ptr<BaseRewardStash> stash, std::string eventId,
                                std::shared_ptr<Results> results, EventRewardScreenViewModel& screen,
                                UICommander& commander)
      : BasePopupExecutor(kind.SortIndex, kind.TriggerEvent, kind.OverLocked),
        _titleKey(kind.TitleKey),
        _stash(std::move(stash)),
        _eventId(std::move(eventId)),
        _results(std::move(results)),
        _screen(screen),
        _commander(commander) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override {
    _commander.AddInteractableFlagToPathUIButtons(_uiFlag, ButtonGroup::All);
    const Results results = *std::exchange(_results, nullptr);
    for (const auto& result : results) co_await _stash->InitializeStash(*result, _screen.IconSettings());
    if (_stash->StashCount() == 0) co_return;
    co_await _screen.WaitUntilHidden();
    co_await _screen.SetupTournamentAsync(_eventId, _stash, _titleKey);
    _screen.Show();
    co_await _screen.WaitUntilHidden();
  }

  const char* _titleKey;
  std::shared_ptr<BaseRewardStash> _stash;
  std::string _eventId;
  std::shared_ptr<Results> _results;
  EventRewardScreenViewModel& _screen;
  UICommander& _commander;
  Shared::ConstFlag _uiFlag{false};
};

}  // namespace

// Milestones of a hunt that are completed in one frame share a popup, and of a tournament all before it comes up.
class MilestoneRewardsController : public IScopeStarter<SessionInstaller>,
                                   public IStateActivatable<PathState>,
                                   public IStateActivatable<RaidState>,
                                   public IStateActivatable<HeistState> {
 public:
  MilestoneRewardsController(ClientData& clientData, PopupManager& popups, EventRewardScreenViewModel& screen,
                             UICommander& commander, IUIFeedbackContext& feedback, GameStateMachineModel& states)
      : _states(states), _events(clientData.EventsData), _popups(popups), _screen(screen), _commander(commander) {
    _holdsCounters.AddFlag(_isAnyAwaited);
    _holdsCounters.AddFlag(_isOnBoardOrAttack);
    feedback.GlobalCurrencyFlag.AddFlag(_holdsCounters);
  }

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (PveEventModel* event : _events.GetOfType<PveEventModel>()) {
      Follow<PveRewardStash>(event->Event, {1, PopupTriggerEvent::PathIdle, true, "pve_event_milestone_title", false});
    }
    for (TournamentEventModel* event : _events.GetOfType<TournamentEventModel>()) {
      Follow<UniversalCompleteRewardStash>(event->Event,
                                           {11, PopupTriggerEvent::AnyPath, false, "tournament_milestone_title", true});
    }
    co_return;
  }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    // What was won before an attack has been counted on the way there, and would only hold back the loot.
    if (!_states.IsIn<PathState>()) _isAnyAwaited.Clear();
    _isOnBoardOrAttack.SetValue(true);
    co_return;
  }
  void StateDeactivate() override { _isOnBoardOrAttack.SetValue(false); }

 private:
  using Results = MilestoneRewardsPopupExecutor::Results;

  template <class TStash, class TEventData>
  void Follow(TEventData& event, MilestoneRewardsPopupExecutor::Kind kind) {
    struct Batch {
      std::weak_ptr<Results> Queued;  // gone once they are being shown
      std::int64_t Frame = 0;
    };
    const auto batch = std::make_shared<Batch>();
    // Before the prize is paid, so that the counters don't show it yet.
    _bindings.Listen(event.Milestones.OnBeforeQuestCompleted, [this, batch, kind, &event](const Shared::Milestone&) {
      const std::int64_t frame = Engine::Time::Frame();
      if (!batch->Queued.expired() && (kind.IsSharedUntilShown || batch->Frame == frame)) return;
      const auto results = std::make_shared<Results>();
      *batch = {results, frame};
      auto popup = std::make_unique<MilestoneRewardsPopupExecutor>(
          kind, std::make_shared<TStash>(), event.Description.Id(), results, _screen, _commander);
      Forget(HoldCounters(popup->WaitCompletion()));
      _popups.AddRootPopup(std::move(popup));
    });
    _bindings.Listen(event.Milestones.OnQuestCompleted,
                     [batch](int, const Shared::Milestone&, const Shared::SharedAwardResult& result) {
                       if (const auto results = batch->Queued.lock()) results->push_back(result);
                     });
  }

  // Also for the popups that follow, such as its packs.
  Awaiter<> HoldCounters(Awaiter<> shown) {
    Shared::ConstFlag isAwaited{true};
    _isAnyAwaited.AddFlag(isAwaited);
    if (!shown.IsCompleted()) co_await Framework::CancellableWait(shown.Waiters());
    while (_popups.IsExecutingPopups()) co_await Engine::AfterLateUpdate();
  }

  GameStateMachineModel& _states;
  EventsData& _events;
  PopupManager& _popups;
  EventRewardScreenViewModel& _screen;
  UICommander& _commander;
  Shared::OrFlag _isAnyAwaited{false};
  Shared::SetFlag _isOnBoardOrAttack{false};
  Shared::AndFlag _holdsCounters{false};
  Bindings _bindings;
};

namespace {
const Services<MilestoneRewardsController> services;
}  // namespace

}  // namespace Zendrik::Game
