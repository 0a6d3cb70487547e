#pragma once

#include <string>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// Several messages sent as one, which has no number of its own.
struct SendMessagesRequest : Framework::Message {
  ListData<ByteArrayData> Messages{*this, "messages", 10};

  void Add(const Message& message, Framework::MessageEncoder& encoder);
  std::string ToString() const;
  // Its count alone, for one of its messages may hold a secret.
  Framework::IValue WriteValue() const override;

  std::string_view Type() const override { return "send_messages_request"; }
};

}  // namespace Zendrik::Shared
