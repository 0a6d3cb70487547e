/*
 * Keeps the live events' models in the order of adding, and looks them up by id. Find gives null
 * for an unknown id, which Add needs and GetEvent turns into an error.
 */
#include "Zendrik.Scripts/Session/Application/EventsData.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

IEventModel* EventsData::Find(std::string_view id) const {
  for (const auto& model : _events) {
    if (model->Id() == id) return model.get();
  }
  return nullptr;
}

void EventsData::Add(std::unique_ptr<IEventModel> model) {
  if (Find(model->Id())) throw Framework::DuplicateKeyError(fmt::format("The event '{}' has a model", model->Id()));
  _events.push_back(std::move(model));
}

IEventModel& EventsData::GetEvent(std::string_view id) const {
  if (IEventModel* const model = Find(id)) return *model;
  throw Framework::KeyNotFoundError(fmt::format("There is no event '{}'", id));
}

void EventsData::EnableEvents() {
  // Set before raising, so that listeners who ask IsEventsInitialized already get true.
  _isEventsInitialized = true;
  OnEventsInitialized.Raise(*this);
}

}  // namespace Zendrik::Game
