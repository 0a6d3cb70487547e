#pragma once

#include <string>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// Up to ten messages that are sent together. Each of them has its number, but this message itself has none.
struct SendMessagesRequest : Framework::Message {
  ListData<ByteArrayData> Messages{*this, "messages", 10};

  void Add(const Message& message, Framework::MessageEncoder& encoder);
  // Returns "count: 3" for three messages.
  std::string ToString() const;
  // Logs only show how many messages there are, because one of them may contain a secret.
  Framework::IValue WriteValue() const override;

  std::string_view Type() const override { return "send_messages_request"; }
};

}  // namespace Zendrik::Shared
