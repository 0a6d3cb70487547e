#include "Zendrik.Scripts/Interface/Animations/ClipEvents.h"

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ClipEventSO, ClipEventTransmitter> classes;

}  // namespace

Engine::Signal<ClipEventSO&>& ClipEventTransmitter::EventAt(int index) {
  if (std::ranges::count(_indexes, index) == 0 && !_listeners.Find(index)) throw Framework::KeyNotFoundError();
  return _transmitMap[index];
}

void ClipEventTransmitter::Transmit(ClipEventSO* clipEvent) {
  if (!clipEvent) throw Framework::NullArgumentError("The clip's event has no ClipEventSO.");
  const Engine::Signal<ClipEventSO&>& event = EventAt(clipEvent->EventIndex);
  if (const auto* authored = _listeners.Find(clipEvent->EventIndex)) Engine::Call(*authored);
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
