#include "Orvane.Framework/Messages/Message.h"

namespace Framework {

Bytes MessageEncoder::Encode(const Message& message) {
  constexpr int maxTypeLength = 64;
  _stream.Reset();
  _stream.WriteString(message.Type(), maxTypeLength);
  message.WriteBinary(_stream);
  return _stream.ToArray();
}

}  // namespace Framework
