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

// What a tap on the icon opens: the tips until the player is in the leaderboard or while the line is cut, the prize of
// a finished tournament, and else the leaderboard. A service of the session.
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

class TournamentIconViewModel : public BaseEventWidgetViewModel {
 public:
  TournamentIconViewModel(TournamentEventModel& model, EventsPanelViewModel& panel, const EventBoard& board,
                          TournamentScreens& screens);

  Property<int> Place;               // from 1; 0 without one
  Property<bool> NotificationState;  // while the tournament is new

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
  Ref<Engine::Object> LeaderboardState;  // shown with a place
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
