/*
 * Registers how the screens of albums and cards are shown in the tests. Each constant enters its
 * steps in the common table of samples when the program starts, and the steps run later, with a
 * stage. Most of them first deal cards to the user, then hand the screen its data, and only then
 * show the view.
 */
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Albums/Album/AlbumScreen.h"
#include "Zendrik.Scripts/Features/Albums/Album/CollectionWindow.h"
#include "Zendrik.Scripts/Features/Albums/Exchange/DuplicatesPopup.h"
#include "Zendrik.Scripts/Features/Albums/Packs/PackScreen.h"
#include "Zendrik.Scripts/Features/Albums/Repeating/CompletedCollectionScreen.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

namespace {

// The client alone has these cards, so none of them is new: it would tell the server that it has seen them.
Shared::IUser& Collector(Stage& stage) {
  // The counts run 1, 2, 3, 0 and again from 1, so there are missing cards, single ones and
  // duplicates to be seen. Counting starts anew at each call, so calling this twice for one screen
  // leaves the same cards.
  Shared::IUser& user = stage.Session().Resolve<Shared::IUser>();
  int place = 0;
  for (const auto& [description, card] : user.CollectionItems()) {
    card.Collected.SetValue(++place % 4);
    card.IsNew.SetValue(false);
  }
  return user;
}

const Shared::CollectionAlbumDescription& RoadAlbum(Stage& stage) {
  return Collector(stage).Metadata().CollectionAlbums.Get("album_road");
}

// The presenter is given no album itself; it has to be the active one before the view is shown.
const Sample<CollectionAlbumUIPresenter> album({.Show = [](auto& screen, Stage& stage) {
  stage.Session().Resolve<ClientData>().CollectionData.SetActiveAlbum(&RoadAlbum(stage));
  screen.ShowView();
}});

const Sample<CollectionPopupWindowUIPresenter> albumPage({.Show = [](auto& screen, Stage& stage) {
  screen.Init(Collector(stage).GetCollection("weather").Description, RoadAlbum(stage));
  screen.ShowView();
}});

const Sample<CollectionItemCardViewingUIPresenter> albumCard({.Show = [](auto& screen, Stage& stage) {
  Shared::IUser& user = Collector(stage);
  screen.Init(user.GetCollectionItem("treasures_5"), user.GetCollection("treasures").Description);
  screen.ShowView();
}});

// Only the dealing matters here: the cards with a count of 2 or 3 are the duplicates.
const Sample<DestructionCardPopUpUIPresenter> duplicates({.Show = [](auto& screen, Stage& stage) {
  Collector(stage);
  screen.ShowView();
}});

// The back key is a press on their button. The tour shows them with cards.
const Sample<CollectionCardsCollectScreenUIPresenter> pack({.IgnoresBackKey = true});
const Sample<ItemCollectionRewardScreenViewModel> completedCollection({.IgnoresBackKey = true});

}  // namespace

}  // namespace Zendrik::Game
