#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

// Loads what the screens show about a live event, such as its icon and its banner:
//
//   const TournamentEventView* view = co_await LoadEventView<TournamentEventView>(event.Id());
//
// If the game's files don't say how to show this event, the result has neither pictures nor texts. It needs little
// memory, so it stays loaded, and nobody has to release it.
template <class TView>
Framework::Awaiter<const TView*> LoadEventView(std::string eventId) {
  static const TView plain;
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<EventViewDescription>(eventId);
  const auto* const view = dynamic_cast<const TView*>(look->View.get());
  co_return view ? view : &plain;
}

}  // namespace Zendrik::Game
