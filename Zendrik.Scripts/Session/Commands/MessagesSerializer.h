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

// The commands of an earlier run that the server hasn't answered, as they are stored in "Messages.bin". In this file, a
// command refers to things of the configuration by their ids, such as "dice_roll", and not by numbers as in what is
// sent to the server. So the file can still be read after an update of the configuration.
struct SavedMessages {
  // A command that names something that an update of the configuration has removed.
  struct Outdated {
    std::int64_t Index;
    std::string Text;
  };

  std::string Account;
  std::int32_t Configuration = 0;  // the version with which the commands were made
  std::vector<std::unique_ptr<Shared::UserMessage>> Messages;
  std::vector<Outdated> Lost;
};

// Writes and reads the content of "Messages.bin".
namespace MessagesSerializer {

Framework::Bytes Serialize(std::string_view account, std::int32_t configuration,
                           std::span<const Shared::UserMessage* const> messages);
// Returns std::nullopt if the bytes are damaged.
std::optional<SavedMessages> Deserialize(std::span<const std::uint8_t> bytes, const Shared::Metadata& metadata);

}  // namespace MessagesSerializer
}  // namespace Zendrik::Game
