#pragma once

#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventWidget.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Zendrik::Game {

class AnalyticsModel;
class ICommandChannel;
class TournamentController;
class TournamentEventModel;
class TournamentScreenViewModel;
class TournamentTipsViewModel;

// Opens a screen when the player taps the tournament's icon. Usually, this is the leaderboard. If the tournament is
// over, it is the window with the prize. If the player isn't in the leaderboard yet, or has no connection, it is the
// window that explains how to earn points.
class TournamentScreens : public Service {
 public:
  TournamentScreens(TournamentTipsViewModel& tips, TournamentScreenViewModel& screen, TournamentController& rewards,
                    ICommandChannel& channel, AnalyticsModel& analytics)
      : _tips(tips), _screen(screen), _rewards(rewards), _channel(channel), _analytics(analytics) {}

  Awaiter<> ShowPopUp(TournamentEventModel& event);

 private:
  TournamentTipsViewModel& _tips;
  TournamentScreenViewModel& _screen;
  TournamentController& _rewards;
  ICommandChannel& _channel;
  AnalyticsModel& _analytics;
};

// An icon at the right of the board.
class TournamentIconViewModel : public BaseEventWidgetViewModel {
 public:
  TournamentIconViewModel(TournamentEventModel& model, EventsPanelViewModel& panel, const EventBoard& board,
                          TournamentScreens& screens);

  Property<int> Place;               // the player's place, counted from 1; 0 if they aren't in the leaderboard yet
  Property<bool> NotificationState;  // true while the tournament is new to the player

  int Order() const override { return 30; }
  void Tick() override;

 private:
  Awaiter<> LoadIcons();
  void SetPlace();
  void ShowPopUp() override { Forget(_screens.ShowPopUp(_event)); }

  TournamentEventModel& _event;
  TournamentScreens& _screens;
};

struct TournamentIconUIComponent : BaseEventWidgetUIComponent {
  Ref<Engine::Text> Place;
  Ref<Engine::Object> LeaderboardState;  // shown while the player has a place in the leaderboard
  Ref<Engine::Object> NotificationState;

  static void DeclareFields(Framework::Fields<TournamentIconUIComponent> fields);
};

class TournamentIconView : public BaseEventWidgetView {
 public:
  using BaseEventWidgetView::BaseEventWidgetView;

 private:
  void BindViewModel() override;
};

struct TournamentIconFactory : ViewFactory<TournamentIconUIComponent, TournamentIconViewModel, TournamentIconView> {
  explicit TournamentIconFactory(EventsPanelViewModel& panel) : ViewFactory(panel.InColumn()) {}
};

}  // namespace Zendrik::Game
