/*
 * Keeps one event for each event type, shared by the whole process, and raises it for the
 * listeners of that type.
 */
#include "Zendrik.Scripts/Events/EventManager.h"

#include <map>

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {
namespace {

std::map<EventType, Framework::Event<IEventSender*, EventType, const std::any&>> ListenersByType;

}  // namespace

void EventManager::Subscribe(EventType eventType, IEventListener& listener) {
  // Without this, a listener that subscribes twice would be called twice.
  Unsubscribe(eventType, listener);
  ListenersByType[eventType].Subscribe(Framework::On<&IEventListener::Notify>(&listener));
}

void EventManager::Unsubscribe(EventType eventType, IEventListener& listener) {
  ListenersByType[eventType].Unsubscribe(Framework::On<&IEventListener::Notify>(&listener));
}

void EventManager::Notify(IEventSender* sender, EventType eventType, const std::any& data) {
  // A type that wasn't used before gets an empty event here.
  ListenersByType[eventType].Raise(sender, eventType, data);
}

}  // namespace Zendrik::Game
