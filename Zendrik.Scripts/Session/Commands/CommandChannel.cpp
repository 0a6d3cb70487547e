/*
 * Interprets the server's replies: recognizes a refusal by its text, chooses the error to show,
 * and divides the answer to a batch into single replies.
 */
#include "Zendrik.Scripts/Session/Commands/CommandChannel.h"

namespace Zendrik::Game::Replies {

bool IsLeft(const Framework::Reply& reply, std::string_view text) {
  return reply.IsLeft() && reply.AsLeft() == Framework::StringValue(text);
}

ExceptionParameters ErrorOf(const Framework::Reply& reply, std::string condition) {
  return IsNotStored(reply) ? NotStoredParameters(std::move(condition))
                            : NetworkExceptionParameters(std::move(condition));
}

std::optional<std::vector<Framework::Reply>> Split(const Framework::IValue& batch, std::size_t count) {
  std::span<const Framework::IValue> entries;
  // With a different number of entries, replies couldn't be matched to messages by position.
  if (!batch.TryAsList(entries) || entries.size() != count) return std::nullopt;

  // Each entry answers one message of the batch: whether it was accepted, and the result or the reason why not.
  std::vector<Framework::Reply> replies;
  for (const Framework::IValue& entry : entries) {
    std::span<const Framework::IValue> pair;
    bool isAccepted = false;
    const bool isReadable = entry.TryAsList(pair) && pair.size() == 2 && pair[0].TryAsBool(isAccepted);
    // One unreadable entry discards the replies read so far, so the caller gets all of them or
    // nothing.
    if (!isReadable) return std::nullopt;
    // For example, [true, 5] becomes Right with 5, and [false, "duplicate"] becomes a Left that
    // IsDuplicate recognizes.
    replies.push_back(isAccepted ? Framework::Reply(Framework::Right(pair[1])) : Framework::Left(pair[1]));
  }
  return replies;
}

}  // namespace Zendrik::Game::Replies
