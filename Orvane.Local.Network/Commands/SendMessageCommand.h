#pragma once

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"

namespace Network::Commands {

// Sends a message to a peer and waits for the reply. Without such a peer, the message fails as by a disconnect.
class SendMessageCommand {
 public:
  // The message outlives the command.
  SendMessageCommand(NetworkSource source, const Framework::Message& message) : _source(source), _message(message) {}

  const Framework::Message& Message() const { return _message; }
  // tryCount is for the log: how often it was sent before.
  Framework::Awaiter<Framework::Reply> Execute(NetworkContext& context, NetworkComponent& component,
                                               int tryCount = 0) const;

 private:
  NetworkSource _source;
  const Framework::Message& _message;
};

}  // namespace Network::Commands
