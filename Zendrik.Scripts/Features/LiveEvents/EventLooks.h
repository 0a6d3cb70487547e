#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

// Loads how a live event looks, such as its icon and its banner:
//
//   const TournamentEventView* view = co_await LoadEventView<TournamentEventView>(event.Id());
//
// Returns null if the content has no look for this event, or if the look isn't a TView. The looks stay loaded until the
// client restarts its session, because they are few and small.
template <class TView>
Framework::Awaiter<const TView*> LoadEventView(std::string eventId) {
  Ref<EventViewDescription> look = ViewDescriptionManager::TryGetLoadedViewDescription<EventViewDescription>(eventId);
  if (!look) look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(eventId);
  co_return look ? dynamic_cast<const TView*>(look->View.get()) : nullptr;
}

}  // namespace Zendrik::Game
