/*
 * Connects the album screen and the list of collections to the menu. Each target hands its base
 * class a key and the shown state of its screen, and opens that screen without animation. The
 * album's target also makes a badge, which recounts from the user's data on every change instead
 * of adding to an old number.
 */
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Albums/Album/AlbumScreen.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Features/Albums/Repeating/CollectionList.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

// The badge on the album's button in the menu. It counts the cards of the active album that the player hasn't seen yet.
class AlbumCollectionNotifyViewModel : public NotifyViewModelWithCollector {
 public:
  AlbumCollectionNotifyViewModel(MoreNotifyAggregator& aggregator, Shared::IUser& user, ClientData& clientData)
      : NotifyViewModelWithCollector(aggregator), _user(user), _clientData(clientData) {
    // The listener ignores the album it is given, because UpdateData asks ClientData for the
    // active one again.
    Listen(clientData.CollectionData.OnActiveAlbumChanged, [this](const auto*) { UpdateData(); });
    UpdateData();
  }

  void UpdateData() final {
    int count = 0;
    // Without an active album the count stays 0, and this 0 is still passed on, so it replaces the
    // number of an album that has ended.
    if (const auto* const album = _clientData.CollectionData.TryGetActiveAlbum()) {
      for (const std::string& id : album->Collections) {
        // Sums over the collections: with 2 new cards in one and 3 in another, the badge gets 5.
        count += CollectionHelper::GetNewCardsCount(_user.GetCollection(id).Description, _user);
      }
    }
    UpdateDataInternal(count);  // shows the number on the badge
  }

 private:
  Shared::IUser& _user;
  ClientData& _clientData;
  // Members are initialized in the order of declaration, so `_user` must stay above the two
  // observers, whose initializers read it.
  Shared::SharedDataObserver _cards{_user.CollectionItems(), [this] { UpdateData(); }};
  Shared::SharedDataObserver _claims{_user.Collections(), [this] { UpdateData(); }};
};

class AlbumMenuTarget : public MenuTarget {
 public:
  AlbumMenuTarget(CollectionAlbumUIPresenter& screen, Shared::IUser& user, ClientData& clientData)
      : MenuTarget("CollectionCards", screen.ViewIsShowed()), _screen(screen), _user(user), _clientData(clientData) {}

  void Open() override { _screen.ShowView(/*useAnimation=*/false); }
  // The caller owns the badge, which keeps references to the user and the client data and so must
  // not outlive them.
  std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator) override {
    return std::make_unique<AlbumCollectionNotifyViewModel>(aggregator, _user, _clientData);
  }

 private:
  CollectionAlbumUIPresenter& _screen;
  Shared::IUser& _user;
  ClientData& _clientData;
};

// Opens the list of those collections that the player can complete again and again.
class CollectionListMenuTarget : public MenuTarget {
 public:
  // This target doesn't override MakeBadge, so new cards are counted only for the album.
  explicit CollectionListMenuTarget(CollectionWindowUIPresenter& screen)
      : MenuTarget("CollectionItems", screen.ViewIsShowed()), _screen(screen) {}

  void Open() override { _screen.ShowView(/*useAnimation=*/false); }

 private:
  CollectionWindowUIPresenter& _screen;
};

namespace {

const Services<AlbumMenuTarget, CollectionListMenuTarget> services;

}  // namespace

}  // namespace Zendrik::Game
