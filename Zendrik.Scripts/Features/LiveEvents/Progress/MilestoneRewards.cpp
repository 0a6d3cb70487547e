// What the milestones of PvE events and tournaments have paid comes up on the event's reward screen. While the dice
// roll by themselves, nothing stops them that the HUD counts: it flies there. The last milestone always has its screen.

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Rectangle.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/EventBoard.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/MiniEventLoot.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

struct Results {
  std::vector<Shared::SharedAwardResult> Awards;
  std::shared_ptr<UnseenPrize> Unseen;
  bool HasGrandPrize = false;
};

// Null for what it doesn't count.
Engine::Rectangle* PlaceInHud(const ItemStashReward& item) {
  const bool isEnergy = item.Id() == "energy";
  if (item.ViewType != RewardViewType::Counter || !(isEnergy || item.Id() == "supply")) return nullptr;
  return UIElementReferencesProvider::TryGetUiReferenceById(isEnergy ? "Board/energy" : "TopPanel/supply");
}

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
                                EventRewardScreenViewModel& screen, const EventBoard& board,
                                const Tools::Property<bool>& isAuto)
      : BasePopupExecutor(kind.SortIndex, kind.TriggerEvent, kind.OverLocked),
        _titleKey(kind.TitleKey),
        _stash(std::move(stash)),
        _eventId(std::move(eventId)),
        _results(std::move(results)),
        _uncollected(std::move(uncollected)),
        _screen(screen),
        _board(board),
        _isAuto(isAuto) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override {
    _board.Commander.AddInteractableFlagToPathUIButtons(_uiFlag, ButtonGroup::All);
    Results results = std::move(*std::exchange(_results, nullptr));
    for (const auto& result : results.Awards) co_await _stash->InitializeStash(*result, _screen.IconSettings());
    if (_stash->StashCount() == 0) co_return;
    if (_isAuto.Value() && !results.HasGrandPrize && IsCountedInHud()) co_return FlyToHud(results.Unseen);
    co_await _screen.WaitUntilHidden();
    co_await _screen.SetupTournamentAsync(_eventId, _stash, _titleKey);
    _screen.Show();
    results.Unseen = nullptr;  // the screen holds the counters by now
    co_await _screen.WaitUntilHidden();
  }

  bool IsCountedInHud() const { return !_stash->HavePacks() && std::ranges::all_of(_stash->GetStash(), PlaceInHud); }
  void FlyToHud(const std::shared_ptr<const void>& unseen) const {
    constexpr int MostPieces = 8;
    for (const ItemStashReward& item : _stash->GetStash()) {
      _board.Loot.RequestCollectAnimation(item.Icon, PlaceInHud(item)->Owner(), item.Value, MostPieces)->UntilArrival =
          unseen;
    }
    _board.Audio.Play(AudioGroupType::UniversalReward,
                      _board.Audio.References.UniversalRewardAudioDescription.ItemDrop);
  }

  const char* _titleKey;
  std::shared_ptr<BaseRewardStash> _stash;
  std::string _eventId;
  std::shared_ptr<Results> _results;
  std::shared_ptr<const void> _uncollected;
  EventRewardScreenViewModel& _screen;
  const EventBoard& _board;
  const Tools::Property<bool>& _isAuto;
  Shared::ConstFlag _uiFlag{false};
};

}  // namespace

// Milestones of a hunt that are completed in one frame share a popup, and of a tournament all before it comes up. The
// time of a boost that is among the prizes begins once none waits to be collected, as after a restart; for whoever
// can't pay for a roll then, with the next one.
class MilestoneRewardsController : public IScopeStarter<SessionInstaller>, public IStateTickable<PathState> {
 public:
  MilestoneRewardsController(ClientData& clientData, PopupManager& popups, EventRewardScreenViewModel& screen,
                             const EventBoard& board, IUIFeedbackContext& feedback)
      : _clientData(clientData), _popups(popups), _screen(screen), _board(board), _feedback(feedback) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (PveEventModel* event : _clientData.EventsData.GetOfType<PveEventModel>()) {
      Follow<PveRewardStash>(event->Event, {1, PopupTriggerEvent::PathIdle, true, "pve_event_milestone_title", false});
    }
    for (TournamentEventModel* event : _clientData.EventsData.GetOfType<TournamentEventModel>()) {
      Follow<UniversalCompleteRewardStash>(event->Event,
                                           {11, PopupTriggerEvent::AnyPath, false, "tournament_milestone_title", true});
    }
    co_return;
  }

  void StateTick() override {
    if (!_mayBeUncollected || _uncollected.use_count() > 1 || !MayBoostsBegin()) return;
    _mayBeUncollected = false;
    _rollsWhenEmpty.reset();
    for (const MiniEventModel* boost : _clientData.EventsData.GetOfType<MiniEventModel>()) {
      Shared::IUser& user = _board.User;
      if (const auto* collect = user.Metadata().Actions.TryGet("collect_" + boost->Id())) collect->Make(user);
    }
  }

 private:
  bool MayBoostsBegin() {
    Shared::IUser& user = _board.User;
    const std::int64_t rolls = user.GetCounter("rolls_made").Amount();
    if (_rollsWhenEmpty) return rolls > *_rollsWhenEmpty;
    if (user.Metadata().Actions.Get("dice_roll").Price->Check(user).IsRight()) return true;
    _rollsWhenEmpty = rolls;
    return false;
  }

  template <class TStash, class TEventData>
  void Follow(TEventData& event, MilestoneRewardsPopupExecutor::Kind kind) {
    struct Batch {
      std::weak_ptr<Results> Queued;  // gone once they are being shown
      std::int64_t Frame = 0;
    };
    const auto batch = std::make_shared<Batch>();
    const auto onPaying = [this, batch, kind, &event](const Shared::Milestone& milestone) {
      auto results = batch->Queued.lock();
      const bool isGrand = &milestone == &event.Milestones.Milestones.back();
      if (results && (kind.IsSharedUntilShown || batch->Frame == Engine::Time::Frame())) {
        results->HasGrandPrize |= isGrand;
        return results->Unseen->Expect();
      }
      results = std::make_shared<Results>(Results{{}, std::make_shared<UnseenPrize>(_feedback), isGrand});
      *batch = {results, Engine::Time::Frame()};
      _mayBeUncollected = true;
      _popups.AddRootPopup(std::make_unique<MilestoneRewardsPopupExecutor>(
          kind, std::make_shared<TStash>(), event.Description.Id(), results, _uncollected, _screen, _board,
          _clientData.IsAutoDiceRoll));
    };
    _bindings.Listen(event.Milestones.OnBeforeQuestCompleted, onPaying);
    _bindings.Listen(event.Milestones.OnQuestCompleted,
                     [batch](int, const Shared::Milestone&, const Shared::SharedAwardResult& result) {
                       const auto results = batch->Queued.lock();
                       if (!results) return;
                       results->Awards.push_back(result);
                       results->Unseen->SetAward(*result);
                     });
  }

  ClientData& _clientData;
  PopupManager& _popups;
  EventRewardScreenViewModel& _screen;
  const EventBoard& _board;
  IUIFeedbackContext& _feedback;
  Bindings _bindings;
  const std::shared_ptr<const void> _uncollected = std::make_shared<int>();  // each popup has a share
  bool _mayBeUncollected = true;
  std::optional<std::int64_t> _rollsWhenEmpty;  // while a boost waits for the next one
};

namespace {
const Services<MilestoneRewardsController> services;
}  // namespace

}  // namespace Zendrik::Game
