#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/CollectionRewards.h"
#include "Orvane.Local.Shared/Albums/CollectionsService.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/AlbumRewards.h"
#include "Zendrik.Scripts/Features/Board/Awards/ChestScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Running/Presence.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

namespace {

// If several popups are waiting, the one with the lowest `sortIndex` comes first.
void QueueAlbumReward(PopupManager& popups, CollectionsCollectService::Collected reward, int sortIndex) {
  const auto show = [reward = std::move(reward)](PopupTriggerEvent) { return ShowAlbumReward(reward); };
  popups.AddOverPopup(
      std::make_unique<SimpleTaskExecutor>(show, sortIndex, PopupTriggerEvent::Any, /*overLocked=*/true));
}

std::vector<const Shared::CollectionItemDescription*> CardsOf(const Shared::IAwardResult* reward) {
  if (const auto* const one = dynamic_cast<const Shared::CollectionItemReward::Result*>(reward)) return {&one->Item};

  std::vector<const Shared::CollectionItemDescription*> cards;
  if (const auto* const several = dynamic_cast<const Shared::CollectionItemsReward::Result*>(reward)) {
    for (const auto& drawn : several->Items) cards.push_back(drawn.Item);
  }
  return cards;
}

}  // namespace

// Loads the index that tells to which collection a card belongs. The index is kept for the whole session, because packs
// can be opened anywhere, and not only on the board.
class CollectionItemsController : public IScopeLoader<SessionInstaller>, public IDisposable {
 public:
  CollectionItemsController(Shared::IUser& user, Shared::CollectionsService& collections)
      : _user(user), _collectionsService(collections) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override { co_return _collectionsService.Load(_user.Metadata()); }
  void Dispose() override { _collectionsService.Clear(); }

 private:
  Shared::IUser& _user;
  Shared::CollectionsService& _collectionsService;
};

// Decides which album is active. Each album belongs to an event, which is called its season. The active album is the
// first one of a running season whose requirement is met.
class CollectionAlbumsController : public IScopeStarter<SessionInstaller>, public IDisposable {
 public:
  CollectionAlbumsController(Shared::IUser& user, ClientData& clientData) : _user(user), _clientData(clientData) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (const auto& [description, event] : _user.Events()) {
      auto* const season = dynamic_cast<Shared::AlbumEventData*>(&event);
      if (!season) continue;  // it is another kind of event, such as a tournament
      _seasons.push_back(season);
      _changes.Listen(season->Schedule.OnChanged, [this](const auto&, const auto&) { SelectAlbum(); });
    }

    for (const Shared::CollectionAlbumDescription& album : _user.Metadata().CollectionAlbums) {
      Shared::StateObserver& observer = *_observers.emplace_back(album.Requirement->Observe(_user));
      observer.Activate();
      _changes.Listen(observer.OnValueChanged, [this](bool, bool) { SelectAlbum(); });
    }
    co_return SelectAlbum();
  }

  void Dispose() override {
    _changes.ClearBindings();
    _observers.clear();
  }

 private:
  void SelectAlbum() const { _clientData.CollectionData.SetActiveAlbum(FindAlbum()); }

  const Shared::CollectionAlbumDescription* FindAlbum() const {
    for (const Shared::AlbumEventData* season : _seasons) {
      for (const std::string& id : season->Description.Albums) {
        const Shared::CollectionAlbumDescription& album = _user.Metadata().CollectionAlbums.Get(id);
        if (season->IsActive() && album.Requirement->IsMet(_user)) return &album;
      }
    }
    return nullptr;
  }

  Shared::IUser& _user;
  ClientData& _clientData;
  std::vector<Shared::AlbumEventData*> _seasons;
  std::vector<std::unique_ptr<Shared::StateObserver>> _observers;
  Bindings _changes;
};

// When a season ends, the duplicates of its cards become points. This controller then trades these points for the best
// lunch box that they can buy. It waits until the next frame, when the season has been reset completely. Otherwise, the
// server would draw other cards for the lunch box than the client.
class AutoTradeLunchBoxController : public IScopeStarter<SessionInstaller>,
                                    public IScopeTickable<SessionInstaller>,
                                    public IDisposable {
 public:
  AutoTradeLunchBoxController(Shared::IUser& user, PopupManager& popups, CollectionsCollectService& collect)
      : _user(user), _popupManager(popups), _collect(collect) {}

  // When this requirement changes, such as at the end of a season, ScopeTick trades the player's points.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _requirementObserver = _user.Metadata().Actions.Get(ActionId).Requirement->Observe(_user);
    _requirementObserver->Activate();
    _requirementObserver->OnUpdated.Subscribe(On<&AutoTradeLunchBoxController::OnActionStateUpdated>(this));
    co_return;
  }

  // At the end of a season, the player's duplicates become points, which buy a lunch box. OnActionStateUpdated sets
  // _isTradeDue when this may have to happen.
  void ScopeTick() override {
    if (!_isTradeDue || !IsPlayerHere()) return;
    _isTradeDue = false;
    if (auto traded = _collect.TradePoints(ActionId)) {
      QueueAlbumReward(_popupManager, {std::move(traded), CollectableRewardType::Trade, "congratulation_title"},
                       /*sortIndex=*/0);
    }
  }

  void Dispose() override { _requirementObserver.reset(); }

 private:
  static constexpr std::string_view ActionId = "auto_trade_lunch_box_point_by_time";

  void OnActionStateUpdated() { _isTradeDue = true; }

  Shared::IUser& _user;
  PopupManager& _popupManager;
  CollectionsCollectService& _collect;
  std::unique_ptr<Shared::StateObserver> _requirementObserver;
  bool _isTradeDue = true;  // the next tick tries the trade; also at the start of the game
};

// If the player has completed a collection, the screen that shows its last card usually gives them the reward. But if
// the game was closed before that, this controller gives them the reward at the next start, even if the season is over.
class DueCollectionsController : public IScopeTickable<SessionInstaller> {
 public:
  DueCollectionsController(Shared::IUser& user, PopupManager& popups, CollectionsCollectService& collect,
                           IItemCollectionRewardScreen& screen)
      : _user(user), _popups(popups), _collect(collect), _screen(screen) {}

  void ScopeTick() override {
    if (_isDone) return;
    _isDone = true;
    Forget(ClaimWhatIsDue());
  }

 private:
  Awaiter<> ClaimWhatIsDue() {
    co_await ClaimAlbums();
    co_await ShowCompletedOnBoard();
  }

  // The player may have completed an album or a part of it, but closed the game before they got the reward.
  Awaiter<> ClaimAlbums() {
    for (const Shared::CollectionAlbumDescription& album : _user.Metadata().CollectionAlbums) {
      co_await _collect.CollectAll(album);
    }
    int place = 0;
    for (auto& reward : _collect.TakeRewards()) {
      ++place;  // the popup with the lowest number is shown first
      QueueAlbumReward(_popups, std::move(reward), place);
    }
  }

  // Called at the start of the game, for collections whose rewards the player hasn't got yet. The cards of Repeatable
  // collections come from chests on the board. The screen gives the player the rewards.
  Awaiter<> ShowCompletedOnBoard() {
    std::vector<CompletedCollection> completed;
    for (const Shared::CollectionDescription& collection : _user.Metadata().Collections) {
      const bool canBeClaimed = _user.Metadata().Actions.Get(collection.ClaimAction).Check(_user).IsRight();
      if (!canBeClaimed) continue;
      const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionViewDescription>(collection.Id());
      const bool isOfBoard = look && look->Type == CollectionType::Repeatable;
      if (!isOfBoard) continue;
      completed.push_back({&collection, /*Cards=*/{}});  // nobody knows any more which cards the player found last
    }
    if (!completed.empty()) QueueScreen(std::move(completed));
  }

  // The screen comes as soon as the player is on the board.
  void QueueScreen(std::vector<CompletedCollection> completed) {
    const auto setUp = [&screen = _screen, completed = std::move(completed)] { screen.Setup(completed); };
    _popups.AddRootPopup(std::make_unique<SimpleViewModelPopupExecutor>(
        _screen.ViewModel(), setUp, /*sortIndex=*/0, PopupTriggerEvent::AnyPath, /*overLocked=*/true));
  }

  Shared::IUser& _user;
  PopupManager& _popups;
  CollectionsCollectService& _collect;
  IItemCollectionRewardScreen& _screen;
  bool _isDone = false;
};

// Loads the look of a collection as soon as the player picks up one of its cards on the board. So the screen for a
// completed collection doesn't have to wait for it.
class CollectCardsController : public IStateActivatable<PathState> {
 public:
  CollectCardsController(PathSceneProvider& scene, Shared::CollectionsService& collections)
      : _pathSceneProvider(scene), _collectionsService(collections) {}

  // The character on the board raises RewardApplied when a reward has reached it.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _rewards =
        _pathSceneProvider.Root()->Character->RewardApplied.Listen(On<&CollectCardsController::OnRewardApplied>(this));
    co_return;
  }
  void StateDeactivate() override { _rewards = {}; }

 private:
  void OnRewardApplied(const Shared::SharedAwardResult& result, RewardSource) {
    // Look up the collections before the first wait. During a wait, the session may end, and then they can't be looked
    // up any more.
    std::vector<std::string> collections;
    for (const Shared::CollectionItemDescription* card : CardsOf(result.get())) {
      collections.push_back(_collectionsService.GetCollectionByItemId(card->Id()).Id());
    }
    if (!collections.empty()) Forget(LoadLooks(std::move(collections)));
  }

  // Stops after the first Repeatable collection. If it is complete, the screen shows it first.
  Awaiter<> LoadLooks(std::vector<std::string> collections) {
    for (const std::string& collection : collections) {
      const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionViewDescription>(collection);
      if (look && look->Type == CollectionType::Repeatable) co_return;
    }
  }

  PathSceneProvider& _pathSceneProvider;
  Shared::CollectionsService& _collectionsService;
  Subscription _rewards;
};

namespace {

const Services<Shared::CollectionsService, CollectionItemsController, CollectionAlbumsController,
               AutoTradeLunchBoxController, DueCollectionsController, CollectCardsController>
    services;

}  // namespace

}  // namespace Zendrik::Game
