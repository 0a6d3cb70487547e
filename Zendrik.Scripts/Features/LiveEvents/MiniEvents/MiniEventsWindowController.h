#pragma once

#include <map>

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class AnalyticsModel;
struct ClientData;
class IMiniEventPopUp;
struct MiniEventModel;
struct MiniEventView;
class PopupManager;

class MiniEventsWindowController : public Service {
 public:
  MiniEventsWindowController(PopupManager& popups, AnalyticsModel& analytics, ClientData& clientData,
                             All<IMiniEventPopUp> popUps)
      : _popups(popups), _analytics(analytics), _clientData(clientData), _miniEventPopUps(std::move(popUps)) {}

  // Queues the event's popup, unless it waits or shows already. It closes when the event ends, and soon by itself where
  // nobody has asked for it while the dice roll by themselves.
  Awaiter<> ShowPopUp(MiniEventModel& model, bool isAskedFor);

 private:
  IMiniEventPopUp& PopUpOf(const MiniEventView& view) const;
  Awaiter<> Run(IMiniEventPopUp& popUp, MiniEventModel& model, const MiniEventView& view);

  PopupManager& _popups;
  AnalyticsModel& _analytics;
  ClientData& _clientData;
  All<IMiniEventPopUp> _miniEventPopUps;
  std::map<const MiniEventModel*, bool> _queued;  // with whether the player has asked for it
};

}  // namespace Zendrik::Game
