#pragma once

#include <set>

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class AnalyticsModel;
class IMiniEventPopUp;
struct MiniEventModel;
struct MiniEventView;
class PopupManager;

// Shows the windows that explain boosts.
class MiniEventsWindowController : public Service {
 public:
  MiniEventsWindowController(PopupManager& popups, AnalyticsModel& analytics, All<IMiniEventPopUp> popUps)
      : _popups(popups), _analytics(analytics), _miniEventPopUps(std::move(popUps)) {}

  // Queues the event's window as a popup. Does nothing if the window is already queued or open.
  Awaiter<> ShowPopUp(MiniEventModel& model);

 private:
  IMiniEventPopUp& PopUpOf(const MiniEventView& view) const;
  Awaiter<> Run(IMiniEventPopUp& popUp, MiniEventModel& model, const MiniEventView& view);

  PopupManager& _popups;
  AnalyticsModel& _analytics;
  All<IMiniEventPopUp> _miniEventPopUps;
  std::set<const MiniEventModel*> _queued;  // the events whose windows haven't come up yet
};

}  // namespace Zendrik::Game
