#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

// The line to the game server as the command queue sees it, and what comes back over it.
namespace Zendrik::Game {

class ICommandChannel {
 public:
  virtual ~ICommandChannel() = default;
  virtual bool IsConnected() const = 0;
  // The account that it is connected as.
  virtual std::string Uid() const = 0;
  // The message is encoded within the call.
  virtual Framework::Awaiter<Framework::Reply> Request(const Framework::Message& message, int attempt) = 0;
};

namespace Replies {

bool IsLeft(const Framework::Reply& reply, std::string_view text);

// The server has run this number before, and not refused it: the answer to an earlier sending was lost.
inline bool IsDuplicate(const Framework::Reply& reply) {
  return IsLeft(reply, "duplicate");
}
// For messages whose answer says no more than that.
inline bool HasRun(const Framework::Reply& reply) {
  return reply.IsRight() || IsDuplicate(reply);
}
// The server expects a lower number, and has not run the message.
inline bool IsOutOfSync(const Framework::Reply& reply) {
  return IsLeft(reply, "out_of_sync");
}
// The server can't write to its disk, and has not run the message.
inline bool IsNotStored(const Framework::Reply& reply) {
  return IsLeft(reply, "not_stored");
}
// The client has loaded another configuration than the server, which has not run the message: it would read it as
// something else.
inline bool IsOfOtherConfiguration(const Framework::Reply& reply) {
  return IsLeft(reply, "other_configuration");
}
inline bool IsNotRun(const Framework::Reply& reply) {
  return IsOutOfSync(reply) || IsNotStored(reply) || IsOfOtherConfiguration(reply);
}
// No answer came. The server may or may not have run the message.
inline bool IsLost(const Framework::Reply& reply) {
  return IsLeft(reply, "timeout") || IsLeft(reply, "disconnect");
}
// An answer came that can't be read.
inline bool IsInvalid(const Framework::Reply& reply) {
  return IsLeft(reply, "invalid_reply");
}

// What the player is told where the game can't go on after such a reply.
ExceptionParameters ErrorOf(const Framework::Reply& reply, std::string condition);

// The answer to each of so many messages in a batch; nothing where the value is not just that.
std::optional<std::vector<Framework::Reply>> Split(const Framework::IValue& batch, std::size_t count);

}  // namespace Replies
}  // namespace Zendrik::Game
