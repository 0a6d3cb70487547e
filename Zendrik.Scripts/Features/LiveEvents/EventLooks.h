#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

// Loads what the screens show about a live event, such as its icon and its banner:
//
//   const TournamentEventView* view = co_await LoadEventView<TournamentEventView>(event.Id());
//
// Returns null if the game's files don't say how to show this event, or if the event is of another type. The result
// needs little memory, so it stays loaded, and nobody has to release it.
template <class TView>
Framework::Awaiter<const TView*> LoadEventView(std::string eventId) {
  Ref<EventViewDescription> look = ViewDescriptionManager::TryGetLoadedViewDescription<EventViewDescription>(eventId);
  if (!look) look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(eventId);
  co_return look ? dynamic_cast<const TView*>(look->View.get()) : nullptr;
}

}  // namespace Zendrik::Game
