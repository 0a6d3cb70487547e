/*
 * Samples of the views of events and the trophy popup. Views that take their event in the
 * constructor are made here, from the first event of the right model in ClientData and from the
 * session's services. The others are filled when they are shown, and pictures or descriptions they
 * need are waited for first.
 */
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistIcon.h"
#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentScreenItem.h"
#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventIcon.h"
#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventsWindowController.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/MiniEventLoot.h"
#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventPopUp.h"
#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventWidget.h"
#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentIcon.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

// The popups of events close while their event doesn't run; the tour shows them filled.
namespace Zendrik::Game {
namespace {

// Gives the session's own object and no copy, so a change made through it is seen by the rest of
// the game.
template <class T>
T& ServiceOf(Stage& stage) {
  return stage.Session().Resolve<T>();
}

// The reference is to the model that the list points to, so it doesn't depend on the list itself.
// With no event of that model at(0) throws, so these samples need a session that has one.
template <class TModel>
TModel& FirstEvent(Stage& stage) {
  return *ServiceOf<ClientData>(stage).EventsData.GetOfType<TModel>().at(0);
}

// The event can't be handed over later, so the icon is made here. The panel, board and window
// controller are those the session already has.
const Sample<MiniEventIconViewModel> miniEventIcon({.Make = [](Stage& stage) {
  return new MiniEventIconViewModel(stage.Parent(), FirstEvent<MiniEventModel>(stage),
                                    ServiceOf<EventsPanelViewModel>(stage), ServiceOf<EventBoard>(stage),
                                    ServiceOf<MiniEventsWindowController>(stage));
}});

const Sample<PveEventWidgetViewModel> pveWidget({.Make = [](Stage& stage) {
  return new PveEventWidgetViewModel(FirstEvent<PveEventModel>(stage), ServiceOf<EventsPanelViewModel>(stage),
                                     ServiceOf<EventBoard>(stage), ServiceOf<PveEventPopUpWindowUIPresenter>(stage));
}});

const Sample<TournamentIconViewModel> tournamentIcon({.Make = [](Stage& stage) {
  return new TournamentIconViewModel(FirstEvent<TournamentEventModel>(stage), ServiceOf<EventsPanelViewModel>(stage),
                                     ServiceOf<EventBoard>(stage), ServiceOf<TournamentScreens>(stage));
}});

const Sample<HeistIconViewModel> heistIcon({.Show = [](HeistIconViewModel& icon, Stage&) {
  // Show goes first, so that a name it may set is replaced by the wide one.
  icon.Show();
  icon.Model().Nickname.SetValue("WWWWWWWWWWWWWWW");  // no name is wider
}});

// The session's has its view on the panel.
const Sample<MiniEventLootViewModel> eventLoot({.Make = [](Stage&) { return new MiniEventLootViewModel; }});

const Sample<TournamentScreenItemViewModel> tournamentRow({.Show = [](auto& row, Stage& stage) {
  // Setup takes the picture and not the awaiter, so the icon has to be loaded before the row is
  // filled.
  const auto icon = LoadCounterIcon("tournament_0_points");
  stage.Player().WaitUntil([&] { return icon.IsCompleted(); }, "the icon");
  Forget(row.Setup(FirstEvent<TournamentEventModel>(stage).Tournament,
                   {1, "Wilhelmina Longname", "avatar_3", 12'450, 1}, icon.GetResult(), true));
  // The row's Setup isn't awaited, so the avatar is asked for while the set-up may still be going
  // on.
  row.LoadAvatar();
}});

const Sample<TrophyCongratulationsPopupUIPresenter> trophyPopup(
    {.Show =
         [](auto& popup, Stage& stage) {
           // The popup needs the description itself, so it is waited for here. Setup's own awaiter
           // is dropped, and ShowView follows without waiting for it.
           const auto road = ViewDescriptionManager::GetViewDescription<TrophyRoadViewDescription>("trophy_road_0");
           stage.Player().WaitUntil([&] { return road.IsCompleted(); }, "the road");
           Forget(popup.Setup(ServiceOf<Shared::IUser>(stage).Metadata().Quests.Get("trophy_220"), *road.GetResult(),
                              false));
           popup.ShowView();
         },
     .IgnoresBackKey = true});

}  // namespace
}  // namespace Zendrik::Game
