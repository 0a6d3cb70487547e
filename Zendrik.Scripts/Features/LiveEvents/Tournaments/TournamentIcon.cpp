#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentIcon.h"

#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentReward.h"
#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentScreen.h"
#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentTips.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Commands/CommandChannel.h"

namespace Zendrik::Game {
namespace {
const Register<TournamentIconUIComponent> classes;
const Services<TournamentScreens, TournamentIconFactory> services;
}  // namespace

// Called when the player taps the icon of the tournament.
Awaiter<> TournamentScreens::ShowPopUp(TournamentEventModel& event) {
  const auto* const view = co_await LoadEventView<TournamentEventView>(event.Id());

  // If the tournament is over, this opens the window in which the player gets their prize.
  if (_rewards.TryShowTournamentReward(event, PopupTriggerEvent::Any)) co_return;

  const Shared::TournamentData* const leaderboard = event.TournamentData();
  const bool isLocked = !leaderboard;  // the player needs more points to get into the leaderboard
  _analytics.SendTournamentOpenClick(event.Id(), isLocked);
  _analytics.SendScreenSwitch(isLocked ? "tournament_tips_popup" : event.Id());
  if (isLocked) {
    co_await _tips.ShowCalibration(*view, event);  // explains how to earn points, and says how many are missing
  } else if (!_channel.IsConnected() || leaderboard->IsFinished.Value()) {
    // Without a connection, the leaderboard may be out of date, and the prize of a finished one can't be claimed yet.
    // So this only explains how to earn points.
    co_await _tips.ShowEvents(*view, event);
  } else {
    co_await _screen.ShowTournament(*view, event);
  }
}

TournamentIconViewModel::TournamentIconViewModel(TournamentEventModel& model, EventsPanelViewModel& panel,
                                                 const EventBoard& board, TournamentScreens& screens)
    : BaseEventWidgetViewModel(model, panel, board, model.Event.Milestones, model.Points),
      _event(model),
      _screens(screens) {
  Listen(model.TournamentDataChanged, [this](TournamentEventModel&) { SetPlace(); });
  SetPlace();
  StartTask(LoadIcons());
}

void TournamentIconViewModel::Tick() {
  BaseEventWidgetViewModel::Tick();
  NotificationState.SetValue(!_event.Event.Seen.Value());
}

Awaiter<> TournamentIconViewModel::LoadIcons() {
  const auto* const view = co_await LoadEventView<TournamentEventView>(_event.Id());
  Icon.SetValue(co_await _sprites.LoadAssetAsync(view->Icon));
  ProgressBar.ResourceIcon.SetValue(co_await _sprites.LoadAssetAsync(view->ScoreIcon));
  ProgressBar.MilestoneIcon.SetValue(co_await _sprites.LoadAssetAsync(view->DefaultMilestoneIcon));
}

void TournamentIconViewModel::SetPlace() {
  const Shared::TournamentData* const leaderboard = _event.TournamentData();
  Place.SetValue(leaderboard ? leaderboard->PlaceNumber.Value() + 1 : 0);  // PlaceNumber is 0 for the first place
}

void TournamentIconUIComponent::DeclareFields(Framework::Fields<TournamentIconUIComponent> fields) {
  using Self = TournamentIconUIComponent;
  MembersAfter<BaseEventWidgetUIComponent, &Self::Place, &Self::LeaderboardState, &Self::NotificationState>()(fields);
}

void TournamentIconView::BindViewModel() {
  BaseEventWidgetView::BindViewModel();
  auto& tournament = static_cast<TournamentIconViewModel&>(ViewModel());
  const auto& icon = static_cast<TournamentIconUIComponent&>(Instance());
  Follow(tournament.NotificationState, icon.NotificationState);
  Follow(tournament.Place, [&icon](int place) {
    icon.LeaderboardState->SetActive(place > 0);
    icon.Place->SetText(std::to_string(place));
  });
}

}  // namespace Zendrik::Game
