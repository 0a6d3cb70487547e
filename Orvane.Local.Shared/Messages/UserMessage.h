#pragma once

#include <string>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A message from the client to the game server. The client's command queue gives it a number, and sends it again until
// the server has answered. Each kind of message is a struct with its fields and its name on the wire:
//
//   struct SetLanguageRequest : UserMessage {
//     StringData Language{*this, "language"};
//     std::string_view Type() const override { return "set_language_request"; }
//   };
struct UserMessage : Framework::Message {
  LongData Index{*this, "message_index", 0, MaxLong};  // the message's number

  // Saved messages can still be sent if the game ends before the answer comes.
  virtual bool IsSaved() const { return true; }

  // Compares everything, including the number and the time.
  bool operator==(const UserMessage& other) const;
  std::string ToString() const;
};

// The server applies the message as if it were the time at which the player did it.
struct MessageWithTime : UserMessage {
  LongData Time{*this, "time", 0, MaxLong};
};

}  // namespace Zendrik::Shared
