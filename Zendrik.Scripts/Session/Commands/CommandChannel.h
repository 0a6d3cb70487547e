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

// Sends messages to the game server.
class ICommandChannel {
 public:
  virtual ~ICommandChannel() = default;
  virtual bool IsConnected() const = 0;
  // Returns the id of the player's account.
  virtual std::string Uid() const = 0;
  // Sends a message and waits for the reply. The message may be destroyed as soon as this function has returned its
  // Awaiter. `attempt` is 0 when the message is sent for the first time.
  virtual Framework::Awaiter<Framework::Reply> Request(const Framework::Message& message, int attempt) = 0;
};

namespace Replies {

// Every reply is either Right, with a result, or Left, with a text that says why there is none. Returns true if the
// reply is Left with this text.
bool IsLeft(const Framework::Reply& reply, std::string_view text);

// Returns true if the server had already run a message with this number successfully. So the message was sent twice,
// because the first reply got lost.
inline bool IsDuplicate(const Framework::Reply& reply) {
  return IsLeft(reply, "duplicate");
}
// Returns true if the server has run the message, now or before. Use this for messages whose result doesn't matter.
inline bool HasRun(const Framework::Reply& reply) {
  return reply.IsRight() || IsDuplicate(reply);
}
// Returns true if the server hasn't run the message, because it expects one with a lower number first.
inline bool IsOutOfSync(const Framework::Reply& reply) {
  return IsLeft(reply, "out_of_sync");
}
// Returns true if the server hasn't run the message, because it can't write to its disk.
inline bool IsNotStored(const Framework::Reply& reply) {
  return IsLeft(reply, "not_stored");
}
// Returns true if the server hasn't run the message, because it has another configuration of the rules than the client.
// With its own configuration, the server would take the message for something else.
inline bool IsOfOtherConfiguration(const Framework::Reply& reply) {
  return IsLeft(reply, "other_configuration");
}
// Returns true if the server hasn't run the message: it expects another one first, its disk is full, or it has another
// configuration of the rules.
inline bool IsNotRun(const Framework::Reply& reply) {
  return IsOutOfSync(reply) || IsNotStored(reply) || IsOfOtherConfiguration(reply);
}
// Returns true if no reply has come. Nobody knows then whether the server has run the message.
inline bool IsLost(const Framework::Reply& reply) {
  return IsLeft(reply, "timeout") || IsLeft(reply, "disconnect");
}
// Returns true if a reply has come, but can't be read.
inline bool IsInvalid(const Framework::Reply& reply) {
  return IsLeft(reply, "invalid_reply");
}

// Returns the error that the player sees if the game can't go on after this reply. `condition` is the text for the log.
ExceptionParameters ErrorOf(const Framework::Reply& reply, std::string condition);

// Messages can be sent together, as a batch. This function takes the server's result for a batch of `count` messages,
// and returns the reply to each message. Returns std::nullopt if the result can't be read or has another number of
// replies.
std::optional<std::vector<Framework::Reply>> Split(const Framework::IValue& batch, std::size_t count);

}  // namespace Replies
}  // namespace Zendrik::Game
