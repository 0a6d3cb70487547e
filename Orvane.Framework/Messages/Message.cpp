#include "Orvane.Framework/Messages/Message.h"

namespace Framework {

// Returns the bytes of a message as the server expects them: its type, and then the values of its members.
Bytes MessageEncoder::Encode(const Message& message) {
  constexpr int maxTypeLength = 64;
  _stream.Reset();
  _stream.WriteString(message.Type(), maxTypeLength);
  message.WriteBinary(_stream);
  return _stream.ToArray();
}

}  // namespace Framework
