#pragma once

#include <string_view>

#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

namespace Framework {

// What the client sends to the game server: a record with a name on the wire.
class Message : public Replication::CompositeData {
 public:
  virtual std::string_view Type() const = 0;
};

// Turns messages into the bodies of requests: the name, then the record's full image.
class MessageEncoder {
 public:
  // A name of more than 64 characters or a field outside its bounds throws an ArgumentError.
  Bytes Encode(const Message& message);

 private:
  BinaryWriteStream _stream;
};

}  // namespace Framework
