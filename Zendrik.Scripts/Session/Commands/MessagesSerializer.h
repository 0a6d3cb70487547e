#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"

namespace Zendrik::Game {

// What an account left unanswered. Its file names what the messages refer to, and so outlasts a change of the
// configuration; on the wire they are positions in it.
struct SavedMessages {
  // One that names what the configuration at hand doesn't have.
  struct Outdated {
    std::int64_t Index;
    std::string Text;
  };

  std::string Account;
  std::int32_t Configuration = 0;  // the version by which they were made
  std::vector<std::unique_ptr<Shared::UserMessage>> Messages;
  std::vector<Outdated> Lost;
};

// The format of "Messages.bin".
namespace MessagesSerializer {

Framework::Bytes Serialize(std::string_view account, std::int32_t configuration,
                           std::span<const Shared::UserMessage* const> messages);
// Nothing unless the bytes are a list of messages with rising numbers, each of which can be sent or is outdated.
std::optional<SavedMessages> Deserialize(std::span<const std::uint8_t> bytes, const Shared::Metadata& metadata);

}  // namespace MessagesSerializer
}  // namespace Zendrik::Game
