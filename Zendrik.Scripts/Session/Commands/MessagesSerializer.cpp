#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/MessagePack/MessagePackWriter.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"

namespace Zendrik::Game::MessagesSerializer {
namespace {

using Framework::IValue;
using MessagePointer = std::unique_ptr<Shared::UserMessage>;

MessagePointer Build(const std::string& type, const Shared::Metadata& metadata) {
  auto built = Shared::BuildUserRoomMessage(metadata, type, /*withDeveloperMessages=*/true);
  if (!dynamic_cast<Shared::UserMessage*>(built.get())) return nullptr;
  return MessagePointer(static_cast<Shared::UserMessage*>(built.release()));
}

// Returns false if a value in the message is too big to be sent.
bool CanBeSent(const Framework::Replication::IData& data) {
  try {
    Framework::BinaryWriteStream stream;
    data.WriteBinary(stream);
    return true;
  } catch (const Framework::ArgumentError&) {
    return false;
  }
}

bool HaveRisingNumbers(const std::vector<MessagePointer>& messages) {
  const auto number = [](const MessagePointer& message) { return message->Index.Value(); };
  return std::ranges::adjacent_find(messages, std::greater_equal(), number) == messages.end();
}

// Throws an error if the file has another structure.
SavedMessages ReadFile(const IValue& file, const Shared::Metadata& metadata) {
  SavedMessages saved{.Account = file["account"].AsString(),
                      .Configuration = file["configuration"].AsInt(),
                      .Messages = {},
                      .Lost = {}};
  for (const IValue& entry : file["messages"].AsList()) {
    const std::string type = entry["type"].AsString();
    MessagePointer message = Build(type, metadata);
    const bool isValid = message && message->ReadValue(entry["fields"]) && CanBeSent(*message);
    if (isValid) {
      saved.Messages.push_back(std::move(message));
    } else {
      // The command can't be sent any more, for instance because an update has removed what it names. Keep its number,
      // which tells later whether the server has already run the command.
      std::int64_t index = 0;
      entry["fields"].TryGetNode("message_index").TryAsLong(index);
      saved.Lost.push_back({index, fmt::format("{} {}", type, entry["fields"].ToString())});
    }
  }
  return saved;
}

}  // namespace

// Returns the content of the file "Messages.bin", which keeps the commands that the server hasn't answered yet. The
// next start of the game reads it. `configuration` is the version of the rules with which the commands were made.
Framework::Bytes Serialize(std::string_view account, std::int32_t configuration,
                           std::span<const Shared::UserMessage* const> messages) {
  using namespace Framework;
  std::vector<IValue> entries;
  for (const Shared::UserMessage* message : messages) {
    entries.push_back(DictionaryValue({{"type", StringValue(message->Type())}, {"fields", message->WriteValue()}}));
  }
  return WriteMessagePack(DictionaryValue({{"account", StringValue(account)},
                                           {"configuration", IntValue(configuration)},
                                           {"messages", ListValue(std::move(entries))}}));
}

std::optional<SavedMessages> Deserialize(std::span<const std::uint8_t> bytes, const Shared::Metadata& metadata) {
  try {
    SavedMessages saved = ReadFile(Framework::MessagePackDecoder::Decode(bytes), metadata);

    // `Lost` are commands that name something that the configuration doesn't have. Only an update can have removed it.
    const bool wasUpdated = saved.Configuration != metadata.Version;
    const bool isDamaged = !saved.Lost.empty() && !wasUpdated;
    if (!isDamaged && HaveRisingNumbers(saved.Messages)) return saved;
  } catch (const Framework::Error&) {
    // ReadFile couldn't read the file.
  }
  return std::nullopt;
}

}  // namespace Zendrik::Game::MessagesSerializer
