#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

// Loads what the screens show about a live event, such as its icon and its banner:
//
//   const TournamentEventView* view = co_await LoadEventView<TournamentEventView>(event.Id());
//
// Returns null if the game's files don't say how to show this event, or if what they have isn't a TView. The result
// stays loaded until the client restarts its session, because it needs little memory.
template <class TView>
Framework::Awaiter<const TView*> LoadEventView(std::string eventId) {
  Ref<EventViewDescription> look = ViewDescriptionManager::TryGetLoadedViewDescription<EventViewDescription>(eventId);
  if (!look) look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(eventId);
  co_return look ? dynamic_cast<const TView*>(look->View.get()) : nullptr;
}

}  // namespace Zendrik::Game
