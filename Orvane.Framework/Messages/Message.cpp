#include "Orvane.Framework/Messages/Message.h"

namespace Framework {

Bytes MessageEncoder::Encode(const Message& message) {
  _stream.Reset();
  _stream.WriteString(message.Type(), 64);
  message.WriteBinary(_stream);
  return _stream.ToArray();
}

}  // namespace Framework
