#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"

// The format of "Messages.bin": a list of messages, each as its name on the wire and its full image.
namespace Zendrik::Game::MessagesSerializer {

using Messages = std::vector<std::unique_ptr<Shared::UserMessage>>;

Framework::Bytes Serialize(std::span<const Shared::UserMessage* const> messages);
// Nothing unless the bytes are exactly what Serialize makes of messages with rising numbers.
std::optional<Messages> Deserialize(std::span<const std::uint8_t> bytes, const Shared::Metadata& metadata);

}  // namespace Zendrik::Game::MessagesSerializer
