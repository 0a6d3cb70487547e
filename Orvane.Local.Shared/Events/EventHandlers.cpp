/*
 * Takes one byte from the stream as an index and lets that entry read its data.
 */
#include "Orvane.Local.Shared/Events/EventHandlers.h"

namespace Zendrik::Shared {

void EventHandlers::Handle(Framework::BinaryReadStream& stream) {
  std::uint8_t index;
  if (!stream.TryReadByte(index) || index >= _entries.size()) throw Framework::Error();
  _entries[index]->Handle(stream);
}

}  // namespace Zendrik::Shared
