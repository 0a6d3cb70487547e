#pragma once

#include <string_view>

#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

namespace Framework {

// What the client sends to the game server. A message is a record of the data tree (Replication/Data.h), and its
// members are sent with it:
//
//   struct RenameMessage : Message {
//     StringData Name{*this, "name", 64};
//
//     std::string_view Type() const override { return "rename"; }
//   };
class Message : public Replication::CompositeData {
 public:
  virtual std::string_view Type() const = 0;  // the server knows the message by this name
};

// Turns messages into the bytes that are sent: the message's type, and then the values of its members.
class MessageEncoder {
 public:
  // Throws an ArgumentError if a member has a value outside its bounds, or if the type has more than 64 characters.
  Bytes Encode(const Message& message);

 private:
  BinaryWriteStream _stream;
};

}  // namespace Framework
