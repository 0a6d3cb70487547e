#pragma once

#include <string>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A message to the game server that the command queue numbers, and sends until it is acknowledged. Every one of them is
// a record with its name on the wire:
//
//   struct SetLanguageRequest : UserMessage {
//     StringData Language{*this, "language"};
//     std::string_view Type() const override { return "set_language_request"; }
//   };
struct UserMessage : Framework::Message {
  LongData Index{*this, "message_index", 0, MaxLong};

  // Whether it is kept for the next start when the client ends before the answer comes.
  virtual bool IsSaved() const { return true; }

  // Of the same class and with the same content, number and time included.
  bool operator==(const UserMessage& other) const;
  std::string ToString() const;
};

// One that says when it happened, on the player's clock.
struct MessageWithTime : UserMessage {
  LongData Time{*this, "time", 0, MaxLong};
};

}  // namespace Zendrik::Shared
