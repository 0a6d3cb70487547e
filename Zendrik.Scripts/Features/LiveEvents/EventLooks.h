#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

// Null for an event without a look, or with one of another kind. Events' looks are few and small: they stay until the
// client is loaded anew.
template <class TView>
Framework::Awaiter<const TView*> LoadEventView(std::string eventId) {
  Ref<EventViewDescription> look = ViewDescriptionManager::TryGetLoadedViewDescription<EventViewDescription>(eventId);
  if (!look) look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(eventId);
  co_return look ? dynamic_cast<const TView*>(look->View.get()) : nullptr;
}

}  // namespace Zendrik::Game
