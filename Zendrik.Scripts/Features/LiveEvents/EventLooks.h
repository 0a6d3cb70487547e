#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

// Loads what the screens show about a live event, such as its icon and its banner:
//
//   const TournamentEventView* view = co_await LoadEventView<TournamentEventView>(event.Id());
//
// If the game's files don't say how to show this event, the result has neither pictures nor texts. For a boost, it is
// null instead. It is also null if the event is of another type. The result needs little memory, so it stays loaded,
// and nobody has to release it.
template <class TView>
Framework::Awaiter<const TView*> LoadEventView(std::string eventId) {
  Ref<EventViewDescription> look = ViewDescriptionManager::TryGetLoadedViewDescription<EventViewDescription>(eventId);
  if (!look) look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(eventId);
  if (look) co_return dynamic_cast<const TView*>(look->View.get());
  // A boost's look also says which window explains it, so a boost without one has no window.
  if constexpr (std::is_base_of_v<MiniEventView, TView>) co_return nullptr;
  static const TView plain;
  co_return &plain;
}

}  // namespace Zendrik::Game
