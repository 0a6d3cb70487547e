// What the milestones of PvE events and tournaments have paid comes up on the event's reward screen. The counters of
// the HUD wait for that.

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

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

class MilestoneRewardsController : public IScopeStarter<SessionInstaller> {
 public:
  MilestoneRewardsController(ClientData& clientData, PopupManager& popups, EventRewardScreenViewModel& screen,
                             UICommander& commander, IUIFeedbackContext& feedback)
      : _events(clientData.EventsData), _popups(popups), _screen(screen), _commander(commander), _feedback(feedback) {}

 protected:
  using Results = MilestoneRewardsPopupExecutor::Results;

  template <class TStash>
  void Queue(const MilestoneRewardsPopupExecutor::Kind& kind, const IEventModel& model,
             std::shared_ptr<Results> results) {
    auto popup = std::make_unique<MilestoneRewardsPopupExecutor>(kind, std::make_shared<TStash>(), model.Id(),
                                                                 std::move(results), _screen, _commander);
    Forget(HoldCounters(popup->WaitCompletion()));
    _popups.AddRootPopup(std::move(popup));
  }

  EventsData& _events;
  Bindings _bindings;

 private:
  // Also for the popups that follow, such as its packs.
  Awaiter<> HoldCounters(Awaiter<> shown) {
    Shared::ConstFlag flag{true};
    _feedback.GlobalCurrencyFlag.AddUniqueFlag(flag);
    if (!shown.IsCompleted()) co_await Framework::CancellableWait(shown.Waiters());
    while (_popups.IsExecutingPopups()) co_await Engine::NextFrame();
  }

  PopupManager& _popups;
  EventRewardScreenViewModel& _screen;
  UICommander& _commander;
  IUIFeedbackContext& _feedback;
};

struct PveEventRewardsController : MilestoneRewardsController {
  using MilestoneRewardsController::MilestoneRewardsController;

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (PveEventModel* model : _events.GetOfType<PveEventModel>()) {
      _bindings.Listen(model->OnAward, [this](PveEventModel& event, const Results& results) {
        Queue<PveRewardStash>({1, PopupTriggerEvent::PathIdle, true, "pve_event_milestone_title"}, event,
                              std::make_shared<Results>(results));
      });
    }
    co_return;
  }
};

// Milestones that are completed before the popup has come up share it.
class TournamentRewardsController : public MilestoneRewardsController {
 public:
  using MilestoneRewardsController::MilestoneRewardsController;

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (TournamentEventModel* model : _events.GetOfType<TournamentEventModel>()) {
      const auto queued = std::make_shared<std::weak_ptr<Results>>();
      // Before the prize is paid, so that the counters don't show it yet.
      _bindings.Listen(model->OnBeforeQuestCompleted, [this, queued](TournamentEventModel& event) {
        if (!queued->expired()) return;
        const auto results = std::make_shared<Results>();
        *queued = results;
        Queue<UniversalCompleteRewardStash>({11, PopupTriggerEvent::AnyPath, false, "tournament_milestone_title"},
                                            event, results);
      });
      _bindings.Listen(model->OnQuestCompleted,
                       [queued](TournamentEventModel&, const Shared::SharedAwardResult& result) {
                         if (const auto results = queued->lock()) results->push_back(result);
                       });
    }
    co_return;
  }
};

namespace {
const Services<PveEventRewardsController, TournamentRewardsController> services;
}  // namespace

}  // namespace Zendrik::Game
