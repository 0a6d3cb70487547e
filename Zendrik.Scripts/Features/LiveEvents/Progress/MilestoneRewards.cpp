// Shows on a reward screen what the player has got for reaching a milestone of a hunt or a tournament. Until the player
// has seen this screen, the numbers at the top, such as the energy, stay as they were. If the player leaves the board
// for anything but an attack, the numbers change at once.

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

class MilestoneRewardsPopupExecutor : public BasePopupExecutor {
 public:
  struct PopupSettings {
    int SortIndex;
    PopupTriggerEvent TriggerEvent;
    bool OverLocked;
    const char* TitleKey;
    // If true, all milestones that the player reaches before the popup comes up share this popup. If false, only
    // milestones that are reached in the same frame share a popup.
    bool IsSharedUntilShown;
  };
  using Results = std::vector<Shared::SharedAwardResult>;

  // Whatever is added to `results` until the popup comes up is shown as well.
  MilestoneRewardsPopupExecutor(const PopupSettings& settings, std::shared_ptr<BaseRewardStash> stash,
                                std::string eventId, std::shared_ptr<Results> results,
                                EventRewardScreenViewModel& screen, UICommander& commander)
      : BasePopupExecutor(settings.SortIndex, settings.TriggerEvent, settings.OverLocked),
        _titleKey(settings.TitleKey),
        _stash(std::move(stash)),
        _eventId(std::move(eventId)),
        _results(std::move(results)),
        _screen(screen),
        _commander(commander) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override {
    // Until this popup is over and destroyed, the board's buttons can't be pressed.
    _commander.AddInteractableFlagToPathUIButtons(_uiFlag, ButtonGroup::All);

    // Load the icons of what the player has got.
    const Results results = TakeResults();
    for (const auto& result : results) co_await _stash->InitializeStash(*result, _screen.IconSettings());
    if (_stash->StashCount() == 0) co_return;  // there is nothing to show

    // The reward screen may still be open for something else. SetupTournamentAsync is also used for hunts.
    co_await _screen.WaitUntilHidden();
    co_await _screen.SetupTournamentAsync(_eventId, _stash, _titleKey);
    _screen.Show();
    co_await _screen.WaitUntilHidden();
  }

  // Prizes that the player gets from now on need another popup. The MilestoneRewardsController queues one when it sees
  // that the list is gone.
  Results TakeResults() {
    Results results = *_results;
    _results = nullptr;
    return results;
  }

  const char* _titleKey;
  std::shared_ptr<BaseRewardStash> _stash;
  std::string _eventId;
  std::shared_ptr<Results> _results;
  EventRewardScreenViewModel& _screen;
  UICommander& _commander;
  Shared::ConstFlag _uiFlag{false};  // blocks the board's buttons
};

}  // namespace

// Queues a popup with the prize when the player reaches a milestone, and makes the numbers at the top of the screen,
// such as the energy, wait for the popup.
class MilestoneRewardsController : public IScopeStarter<SessionInstaller>,
                                   public IStateActivatable<PathState>,
                                   public IStateActivatable<RaidState>,
                                   public IStateActivatable<HeistState> {
 public:
  MilestoneRewardsController(ClientData& clientData, PopupManager& popups, EventRewardScreenViewModel& screen,
                             UICommander& commander, IUIFeedbackContext& feedback, GameStateMachineModel& states)
      : _states(states), _events(clientData.EventsData), _popups(popups), _screen(screen), _commander(commander) {
    // Until a popup has shown the player their prize (_isPrizeWaiting), the numbers at the top of the screen, such as
    // the energy, must not change. This only matters on the board and during an attack. So _holdsCounters is true while
    // both of its flags are.
    _holdsCounters.AddFlag(_isPrizeWaiting);
    _holdsCounters.AddFlag(_isOnBoardOrAttack);
    feedback.GlobalCurrencyFlag.AddFlag(_holdsCounters);  // the numbers don't change while any flag in here is true
  }

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    // Of all popups that wait, the one with the lowest SortIndex comes first.
    const PopupSettings ofHunt{.SortIndex = 1,
                               .TriggerEvent = PopupTriggerEvent::PathIdle,
                               .OverLocked = true,  // no other popup may cover this one
                               .TitleKey = "pve_event_milestone_title",
                               .IsSharedUntilShown = false};  // only prizes of the same frame share a popup
    const PopupSettings ofTournament{.SortIndex = 11,
                                     .TriggerEvent = PopupTriggerEvent::AnyPath,
                                     .OverLocked = false,
                                     .TitleKey = "tournament_milestone_title",
                                     .IsSharedUntilShown = true};  // further prizes are added until the popup comes up
    for (PveEventModel* hunt : _events.GetOfType<PveEventModel>()) {
      WatchMilestones<PveRewardStash>(hunt->Event, ofHunt);
    }
    for (TournamentEventModel* tournament : _events.GetOfType<TournamentEventModel>()) {
      WatchMilestones<UniversalCompleteRewardStash>(tournament->Event, ofTournament);
    }
    co_return;
  }

  // Called when the player comes to the board, or begins to attack somebody. From then on, the numbers at the top of
  // the screen, such as the energy, only show a new prize after its popup has shown it.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    // On the board, the popups of earlier prizes open soon. But if an attack begins, they only open after it. The
    // numbers don't wait that long: they show these prizes now.
    const bool isAttack = !_states.IsIn<PathState>();
    if (isAttack) _isPrizeWaiting.Clear();

    _isOnBoardOrAttack.SetValue(true);
    co_return;
  }
  void StateDeactivate() override { _isOnBoardOrAttack.SetValue(false); }

 private:
  using Results = MilestoneRewardsPopupExecutor::Results;
  using PopupSettings = MilestoneRewardsPopupExecutor::PopupSettings;

  // The last popup that was queued for an event.
  struct QueuedPopup {
    std::weak_ptr<Results> Prizes;  // what it will show; the popup destroys this list when it comes up
    std::int64_t Frame = 0;         // the frame in which it was queued

    // For example, a player who reaches two milestones at once sees one popup with both prizes.
    bool CanShowAnotherPrize(const PopupSettings& settings) const {
      const bool isStillQueued = !Prizes.expired();
      const bool isSameFrame = Frame == Engine::Time::Frame();
      return isStillQueued && (isSameFrame || settings.IsSharedUntilShown);
    }

    void Add(const Shared::SharedAwardResult& prize) const {
      const std::shared_ptr<Results> prizes = Prizes.lock();
      if (prizes) prizes->push_back(prize);
    }
  };

  // `TStash` is the class that loads the icons of the prizes.
  template <class TStash, class TEventData>
  void WatchMilestones(TEventData& event, PopupSettings settings) {
    const auto lastPopup = std::make_shared<QueuedPopup>();  // the popup that was queued last for this event

    // Queue the popup just before the player gets the prize. From then on, the numbers at the top of the screen, such
    // as the energy, wait for the popup. Otherwise, they would show the prize first.
    const auto beforePrize = [this, lastPopup, settings, &event](const Shared::Milestone&) {
      // A tournament's popup takes further prizes until it comes up, and a hunt's only those of the same frame.
      const bool canShareLastPopup = lastPopup->CanShowAnotherPrize(settings);
      if (!canShareLastPopup) *lastPopup = QueuePopup(settings, std::make_shared<TStash>(), event.Description.Id());
    };
    _bindings.Listen(event.Milestones.OnBeforeQuestCompleted, beforePrize);

    const auto afterPrize = [lastPopup](int, const Shared::Milestone&, const Shared::SharedAwardResult& prize) {
      lastPopup->Add(prize);
    };
    _bindings.Listen(event.Milestones.OnQuestCompleted, afterPrize);
  }

  // The popup is empty at first: the caller adds the prizes to the result.
  QueuedPopup QueuePopup(const PopupSettings& settings, std::shared_ptr<BaseRewardStash> stash,
                         const std::string& eventId) {
    const auto prizes = std::make_shared<Results>();
    auto popup = std::make_unique<MilestoneRewardsPopupExecutor>(settings, std::move(stash), eventId, prizes, _screen,
                                                                 _commander);
    // Until the popup is closed, the numbers at the top of the screen, such as the energy, don't change.
    Forget(HoldCountersUntil(/*closed=*/popup->WaitCompletion()));
    _popups.AddRootPopup(std::move(popup));
    return {.Prizes = prizes, .Frame = Engine::Time::Frame()};  // a prize of the same frame can share this popup
  }

  // Makes the numbers at the top of the screen wait until this popup and all popups that follow it are closed, such as
  // the screen on which the player opens packs of cards.
  Awaiter<> HoldCountersUntil(Awaiter<> closed) {
    Shared::ConstFlag isAwaited{true};  // destroyed when this function ends
    _isPrizeWaiting.AddFlag(isAwaited);
    if (!closed.IsCompleted()) co_await Framework::CancellableWait(closed.Waiters());
    while (_popups.IsExecutingPopups()) co_await Engine::AfterLateUpdate();
  }

  GameStateMachineModel& _states;
  EventsData& _events;
  PopupManager& _popups;
  EventRewardScreenViewModel& _screen;
  UICommander& _commander;
  Shared::OrFlag _isPrizeWaiting{false};  // true while any popup is queued or shown
  Shared::SetFlag _isOnBoardOrAttack{false};
  Shared::AndFlag _holdsCounters{false};  // true while the numbers have to wait
  Bindings _bindings;
};

namespace {
const Services<MilestoneRewardsController> services;
}  // namespace

}  // namespace Zendrik::Game
