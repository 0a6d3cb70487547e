#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

// The connection to the game server, as the command queue (CommandManagerModel.h) uses it, and functions that say what
// a reply of the server means. A reply is either Right, with the result, or Left, with the reason why there is none.
namespace Zendrik::Game {

class ICommandChannel {
 public:
  virtual ~ICommandChannel() = default;
  virtual bool IsConnected() const = 0;
  // Returns the id of the player's account.
  virtual std::string Uid() const = 0;
  // The message may be destroyed as soon as this function has returned its Awaiter. The first `attempt` is 0.
  virtual Framework::Awaiter<Framework::Reply> Request(const Framework::Message& message, int attempt) = 0;
};

namespace Replies {

bool IsLeft(const Framework::Reply& reply, std::string_view text);

// The server had already run the message. It was sent twice, because the first reply got lost.
inline bool IsDuplicate(const Framework::Reply& reply) {
  return IsLeft(reply, "duplicate");
}
// Use this for messages whose result doesn't matter.
inline bool HasRun(const Framework::Reply& reply) {
  return reply.IsRight() || IsDuplicate(reply);
}
// The server expects a message with a lower number first, or has failed.
inline bool IsOutOfSync(const Framework::Reply& reply) {
  return IsLeft(reply, "out_of_sync");
}
// The server can't write to its disk.
inline bool IsNotStored(const Framework::Reply& reply) {
  return IsLeft(reply, "not_stored");
}
// The server has another configuration of the rules than the client, and would take the message for something else.
inline bool IsOfOtherConfiguration(const Framework::Reply& reply) {
  return IsLeft(reply, "other_configuration");
}
inline bool IsNotRun(const Framework::Reply& reply) {
  return IsOutOfSync(reply) || IsNotStored(reply) || IsOfOtherConfiguration(reply);
}
// Nobody knows whether the server has run the message.
inline bool IsLost(const Framework::Reply& reply) {
  return IsLeft(reply, "timeout") || IsLeft(reply, "disconnect");
}
// A reply has come, but can't be read.
inline bool IsInvalid(const Framework::Reply& reply) {
  return IsLeft(reply, "invalid_reply");
}

// Returns the error that the player sees if the game can't go on after this reply. `condition` is the text for the log.
ExceptionParameters ErrorOf(const Framework::Reply& reply, std::string condition);

// The replies to messages that were sent together, as a batch.
std::optional<std::vector<Framework::Reply>> Split(const Framework::IValue& batch, std::size_t count);

}  // namespace Replies
}  // namespace Zendrik::Game
