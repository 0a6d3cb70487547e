// What the milestones of PvE events and tournaments have paid comes up on the event's reward screen.

#include "Engine/Frames/Time.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

struct Results {
  std::vector<Shared::SharedAwardResult> Awards;
  std::unique_ptr<UnseenPrize> Unseen;
};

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

  // What is added to the results before its turn is shown too.
  MilestoneRewardsPopupExecutor(const Kind& kind, std::shared_ptr<BaseRewardStash> stash, std::string eventId,
                                std::shared_ptr<Results> results, std::shared_ptr<const void> uncollected,
                                EventRewardScreenViewModel& screen, UICommander& commander)
      : BasePopupExecutor(kind.SortIndex, kind.TriggerEvent, kind.OverLocked),
        _titleKey(kind.TitleKey),
        _stash(std::move(stash)),
        _eventId(std::move(eventId)),
        _results(std::move(results)),
        _uncollected(std::move(uncollected)),
        _screen(screen),
        _commander(commander) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override {
    _commander.AddInteractableFlagToPathUIButtons(_uiFlag, ButtonGroup::All);
    Results results = std::move(*std::exchange(_results, nullptr));
    for (const auto& result : results.Awards) co_await _stash->InitializeStash(*result, _screen.IconSettings());
    if (_stash->StashCount() == 0) co_return;
    co_await _screen.WaitUntilHidden();
    co_await _screen.SetupTournamentAsync(_eventId, _stash, _titleKey);
    _screen.Show();
    results.Unseen = nullptr;  // the screen holds the counters by now
    co_await _screen.WaitUntilHidden();
  }

  const char* _titleKey;
  std::shared_ptr<BaseRewardStash> _stash;
  std::string _eventId;
  std::shared_ptr<Results> _results;
  std::shared_ptr<const void> _uncollected;
  EventRewardScreenViewModel& _screen;
  UICommander& _commander;
  Shared::ConstFlag _uiFlag{false};
};

}  // namespace

// Milestones of a hunt that are completed in one frame share a popup, and of a tournament all before it comes up. The
// time of a boost that is among the prizes begins once none waits to be collected, as after a restart.
class MilestoneRewardsController : public IScopeStarter<SessionInstaller>, public IStateTickable<PathState> {
 public:
  MilestoneRewardsController(Shared::IUser& user, ClientData& clientData, PopupManager& popups,
                             EventRewardScreenViewModel& screen, UICommander& commander, IUIFeedbackContext& feedback)
      : _user(user),
        _events(clientData.EventsData),
        _popups(popups),
        _screen(screen),
        _commander(commander),
        _feedback(feedback) {}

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

  void StateTick() override {
    if (!_mayBeUncollected || _uncollected.use_count() > 1) return;
    _mayBeUncollected = false;
    for (const MiniEventModel* boost : _events.GetOfType<MiniEventModel>()) {
      if (const auto* collect = _user.Metadata().Actions.TryGet("collect_" + boost->Id())) collect->Make(_user);
    }
  }

 private:
  template <class TStash, class TEventData>
  void Follow(TEventData& event, MilestoneRewardsPopupExecutor::Kind kind) {
    struct Batch {
      std::weak_ptr<Results> Queued;  // gone once they are being shown
      std::int64_t Frame = 0;
    };
    const auto batch = std::make_shared<Batch>();
    _bindings.Listen(event.Milestones.OnBeforeQuestCompleted, [this, batch, kind, &event](const Shared::Milestone&) {
      auto results = batch->Queued.lock();
      if (results && (kind.IsSharedUntilShown || batch->Frame == Engine::Time::Frame()))
        return results->Unseen->Expect();
      results = std::make_shared<Results>();
      results->Unseen = std::make_unique<UnseenPrize>(_feedback);
      *batch = {results, Engine::Time::Frame()};
      _mayBeUncollected = true;
      _popups.AddRootPopup(std::make_unique<MilestoneRewardsPopupExecutor>(
          kind, std::make_shared<TStash>(), event.Description.Id(), results, _uncollected, _screen, _commander));
    });
    _bindings.Listen(event.Milestones.OnQuestCompleted,
                     [batch](int, const Shared::Milestone&, const Shared::SharedAwardResult& result) {
                       const auto results = batch->Queued.lock();
                       if (!results) return;
                       results->Awards.push_back(result);
                       results->Unseen->SetAward(*result);
                     });
  }

  Shared::IUser& _user;
  EventsData& _events;
  PopupManager& _popups;
  EventRewardScreenViewModel& _screen;
  UICommander& _commander;
  IUIFeedbackContext& _feedback;
  Bindings _bindings;
  const std::shared_ptr<const void> _uncollected = std::make_shared<int>();  // each popup has a share
  bool _mayBeUncollected = true;
};

namespace {
const Services<MilestoneRewardsController> services;
}  // namespace

}  // namespace Zendrik::Game
