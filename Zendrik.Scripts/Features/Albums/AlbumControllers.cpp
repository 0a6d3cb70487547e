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
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

namespace {

void QueueAlbumReward(PopupManager& popups, CollectionsCollectService::Collected reward, int sortIndex) {
  popups.AddOverPopup(std::make_unique<SimpleTaskExecutor>(
      [reward = std::move(reward)](PopupTriggerEvent) { return ShowAlbumReward(reward); }, sortIndex,
      PopupTriggerEvent::Any, true));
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

// Decides which album is active. Albums belong to events, the seasons. The active album is the first one of a running
// season whose requirement is met.
class CollectionAlbumsController : public IScopeStarter<SessionInstaller>, public IDisposable {
 public:
  CollectionAlbumsController(Shared::IUser& user, ClientData& clientData) : _user(user), _clientData(clientData) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (const auto& [description, event] : _user.Events()) {
      auto* const season = dynamic_cast<Shared::AlbumEventData*>(&event);
      if (!season) continue;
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
// lunch box that they can buy. It does so on the next tick, and not at once: the season is still being reset when the
// observer is called, and the server would draw other cards for the lunch box.
class AutoTradeLunchBoxController : public IScopeStarter<SessionInstaller>,
                                    public IScopeTickable<SessionInstaller>,
                                    public IDisposable {
 public:
  AutoTradeLunchBoxController(Shared::IUser& user, PopupManager& popups, CollectionsCollectService& collect)
      : _user(user), _popupManager(popups), _collect(collect) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _requirementObserver = _user.Metadata().Actions.Get(ActionId).Requirement->Observe(_user);
    _requirementObserver->Activate();
    _requirementObserver->OnUpdated.Subscribe(On<&AutoTradeLunchBoxController::OnActionStateUpdated>(this));
    co_return;
  }

  void ScopeTick() override {
    if (!std::exchange(_isDirty, false)) return;
    if (auto traded = _collect.TradePoints(ActionId)) {
      QueueAlbumReward(_popupManager, {std::move(traded), CollectableRewardType::Trade, "congratulation_title"}, 0);
    }
  }

  void Dispose() override { _requirementObserver.reset(); }

 private:
  static constexpr std::string_view ActionId = "auto_trade_lunch_box_point_by_time";

  void OnActionStateUpdated() { _isDirty = true; }

  Shared::IUser& _user;
  PopupManager& _popupManager;
  CollectionsCollectService& _collect;
  std::unique_ptr<Shared::StateObserver> _requirementObserver;
  bool _isDirty = true;
};

// Claims the rewards of completed collections that the player never got. Usually, the screen that shows the last card
// of a collection claims its reward. But if the game was closed before that, this controller does it at the next start,
// even if the season is over.
class DueCollectionsController : public IScopeTickable<SessionInstaller> {
 public:
  DueCollectionsController(Shared::IUser& user, PopupManager& popups, CollectionsCollectService& collect,
                           IItemCollectionRewardScreen& screen)
      : _user(user), _popups(popups), _collect(collect), _screen(screen) {}

  void ScopeTick() override {
    if (!std::exchange(_isDone, true)) Forget(ClaimWhatIsDue());
  }

 private:
  Awaiter<> ClaimWhatIsDue() {
    for (const Shared::CollectionAlbumDescription& album : _user.Metadata().CollectionAlbums)
      co_await _collect.CollectAll(album);
    int place = 0;
    for (auto& reward : _collect.TakeRewards()) QueueAlbumReward(_popups, std::move(reward), ++place);

    std::vector<CompletedCollection> completed;
    for (const Shared::CollectionDescription& collection : _user.Metadata().Collections) {
      if (_user.Metadata().Actions.Get(collection.ClaimAction).Check(_user).IsLeft()) continue;
      const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionViewDescription>(collection.Id());
      if (look && look->Type == CollectionType::Repeatable) completed.push_back({&collection, {}});
    }
    if (completed.empty()) co_return;
    _popups.AddRootPopup(std::make_unique<SimpleViewModelPopupExecutor>(
        _screen.ViewModel(), [&screen = _screen, completed] { screen.Setup(completed); }, 0, PopupTriggerEvent::AnyPath,
        true));
  }

  Shared::IUser& _user;
  PopupManager& _popups;
  CollectionsCollectService& _collect;
  IItemCollectionRewardScreen& _screen;
  bool _isDone = false;
};

// Loads the pictures and names of a collection as soon as the player picks up one of its cards on the board. So the
// screen for a completed collection doesn't have to wait for them.
class CollectCardsController : public IStateActivatable<PathState> {
 public:
  CollectCardsController(PathSceneProvider& scene, Shared::CollectionsService& collections)
      : _pathSceneProvider(scene), _collectionsService(collections) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _rewards =
        _pathSceneProvider.Root()->Character->RewardApplied.Listen(On<&CollectCardsController::OnRewardApplied>(this));
    co_return;
  }
  void StateDeactivate() override { _rewards = {}; }

 private:
  void OnRewardApplied(const Shared::SharedAwardResult& result, RewardSource) {
    // Looked up before any wait: the index is empty once the session closes.
    std::vector<std::string> collections;
    const auto add = [&](const Shared::CollectionItemDescription& card) {
      collections.push_back(_collectionsService.GetCollectionByItemId(card.Id()).Id());
    };
    if (const auto* const one = dynamic_cast<const Shared::CollectionItemReward::Result*>(result.get())) {
      add(one->Item);
    } else if (const auto* const some = dynamic_cast<const Shared::CollectionItemsReward::Result*>(result.get())) {
      for (const auto& drawn : some->Items) add(*drawn.Item);
    }
    if (!collections.empty()) Forget(LoadLooks(std::move(collections)));
  }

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
