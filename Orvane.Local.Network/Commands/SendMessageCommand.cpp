#include "Orvane.Local.Network/Commands/SendMessageCommand.h"

#include <fmt/format.h>

namespace Network::Commands {

Framework::Awaiter<Framework::Reply> SendMessageCommand::Execute(NetworkContext& context, NetworkComponent& component,
                                                                 int tryCount) const {
  const std::string_view type = _message.Type();  // a literal, which is still there when the message is destroyed
  auto peer = component.TryGetPeer(_source);
  if (!peer) {
    context.Logger.Error("try to send message to not connected peer: " + ToString(_source));
    co_return Framework::Left(Framework::StringValue("disconnect"));
  }

  const bool keepsDebug = context.Logger.KeepsDebug();  // otherwise, it would be a waste to write messages as text
  if (keepsDebug) {
    context.Logger.Debug(fmt::format("[Request] {0} {1} {2}", type, tryCount, _message.WriteValue().ToString()));
  }
  auto request = peer->Request(context.MessageEncoder.Encode(_message));
  peer.reset();  // otherwise, this would keep the host in memory during the wait, even if it was stopped

  // The command and its message may be destroyed during this wait, so they aren't used afterwards.
  Framework::Reply reply = co_await std::move(request);
  if (reply.IsRight()) {
    if (keepsDebug) context.Logger.Debug(fmt::format("[Response] {0}", type));
  } else {
    std::string error;
    if (!reply.AsLeft().TryAsString(error)) error = reply.AsLeft().ToString();
    context.Logger.Warning(fmt::format("request error. Message: {0}, error: {1}", type, error));
  }
  co_return reply;
}

}  // namespace Network::Commands
