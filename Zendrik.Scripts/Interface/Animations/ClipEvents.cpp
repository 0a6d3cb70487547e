#include "Zendrik.Scripts/Interface/Animations/ClipEvents.h"

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ClipEventSO, ClipEventTransmitter> classes;

}  // namespace

// Returns the event that is raised at a certain moment of an animation clip, for example when a hammer hits. `index` is
// the number that the JSON files give this moment. Throws a KeyNotFoundError if the JSON file of this object doesn't
// list the number.
Engine::Signal<ClipEventSO&>& ClipEventTransmitter::EventAt(int index) {
  const bool isKnown = std::ranges::count(_indexes, index) > 0 || _listeners.Find(index);
  if (!isKnown) throw Framework::KeyNotFoundError();
  return _transmitMap[index];
}

// Called by an animation clip at a certain moment, for example when a hammer hits. EventIndex says which moment it is.
// First calls the methods that the JSON file lists for this moment (_listeners), and then the functions that code has
// subscribed.
void ClipEventTransmitter::Transmit(ClipEventSO* clipEvent) {
  if (!clipEvent) throw Framework::NullArgumentError("The clip's event has no ClipEventSO.");
  const Engine::Signal<ClipEventSO&>& event = EventAt(clipEvent->EventIndex);  // throws if the index isn't known
  const auto* const methodsToCall = _listeners.Find(clipEvent->EventIndex);
  if (methodsToCall) Engine::Call(*methodsToCall);
  event.Raise(*clipEvent);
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
