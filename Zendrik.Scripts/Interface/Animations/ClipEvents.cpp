#include "Zendrik.Scripts/Interface/Animations/ClipEvents.h"

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ClipEventSO, ClipEventTransmitter> classes;

}  // namespace

// `index` is the number that the JSON files give to a moment of an animation clip, for example when a hammer hits.
Engine::Signal<ClipEventSO&>& ClipEventTransmitter::EventAt(int index) {
  const bool isKnown = std::ranges::count(_indexes, index) > 0 || _listeners.Find(index);
  if (!isKnown) throw Framework::KeyNotFoundError();
  return _transmitMap[index];
}

// An animation clip calls this at a certain moment, for example when a hammer hits. Two kinds of functions are then
// called: those that the object's JSON file names for this moment, and those that code has passed to Subscribe.
void ClipEventTransmitter::Transmit(ClipEventSO* clipEvent) {
  if (!clipEvent) throw Framework::NullArgumentError("The clip's event has no ClipEventSO.");
  const Engine::Signal<ClipEventSO&>& event = EventAt(clipEvent->EventIndex);  // throws if the index isn't known
  const auto* const methodsToCall = _listeners.Find(clipEvent->EventIndex);    // those in the JSON file
  if (methodsToCall) Engine::Call(*methodsToCall);
  event.Raise(*clipEvent);  // calls those of Subscribe
}

Framework::Subscription ClipEventTransmitter::Subscribe(int eventIndex, Framework::Handler<ClipEventSO&> action) {
  return EventAt(eventIndex).Listen(action);
}

void ClipEventTransmitter::DeclareFields(Framework::Fields<ClipEventTransmitter> fields) {
  Framework::Members<&ClipEventTransmitter::_indexes, &ClipEventTransmitter::_listeners>()(fields);
}

void ClipEventTransmitter::DeclareMethods(Engine::Methods<ClipEventTransmitter> methods) {
  methods("Transmit", &ClipEventTransmitter::Transmit);
}

}  // namespace Zendrik::Game
