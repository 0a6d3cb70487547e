/*
 * Packs messages into one batch as encoded bytes, and describes the batch by its count alone.
 */
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"

#include <fmt/format.h>

#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

// The message is encoded at once, so later changes to it don't reach the batch.
void SendMessagesRequest::Add(const Message& message, Framework::MessageEncoder& encoder) {
  Framework::Bytes encoded = encoder.Encode(message);
  Messages.Add().SetValue(std::move(encoded));
}

std::string SendMessagesRequest::ToString() const {
  return fmt::format("count: {}", Messages.Count());
}

Framework::IValue SendMessagesRequest::WriteValue() const {
  return Framework::StringValue(ToString());
}

}  // namespace Zendrik::Shared
