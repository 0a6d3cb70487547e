#pragma once

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"

namespace Network::Commands {

// If no host is running, the answer is the error "disconnect".
class SendMessageCommand {
 public:
  // The message must exist as long as the command does.
  SendMessageCommand(NetworkSource source, const Framework::Message& message) : _source(source), _message(message) {}

  const Framework::Message& Message() const { return _message; }
  // `tryCount` says how often the message was sent before, and is only logged.
  Framework::Awaiter<Framework::Reply> Execute(NetworkContext& context, NetworkComponent& component,
                                               int tryCount = 0) const;

 private:
  NetworkSource _source;
  const Framework::Message& _message;
};

}  // namespace Network::Commands
