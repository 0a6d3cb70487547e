/*
 * Keeps one event for each type in a map that all callers share, and hands each notification to
 * the listeners of its type.
 */
#include "Zendrik.Scripts/Common/Events/EventManager.h"

#include <map>

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {
namespace {

std::map<BusEventType, Framework::Event<IEventSender*, BusEventType, const std::any&>> ListenersByType;

}  // namespace

void EventManager::Subscribe(BusEventType eventType, IEventListener& listener) {
  // Otherwise, a listener that subscribes twice would be told twice.
  Unsubscribe(eventType, listener);
  ListenersByType[eventType].Subscribe(Framework::On<&IEventListener::Notify>(&listener));
}

void EventManager::Unsubscribe(BusEventType eventType, IEventListener& listener) {
  ListenersByType[eventType].Unsubscribe(Framework::On<&IEventListener::Notify>(&listener));
}

void EventManager::Notify(IEventSender* sender, BusEventType eventType, const std::any& data) {
  // If the type has no entry yet, operator[] adds an empty event, so notifying before anybody has
  // subscribed reaches nobody.
  ListenersByType[eventType].Raise(sender, eventType, data);
}

}  // namespace Zendrik::Game
