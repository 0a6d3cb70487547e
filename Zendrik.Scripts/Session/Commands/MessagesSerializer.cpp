#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/MessagePack/MessagePackWriter.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"

namespace Zendrik::Game::MessagesSerializer {
namespace {

using namespace Framework::Replication;
using Framework::IValue;
using MessagePointer = std::unique_ptr<Shared::UserMessage>;

struct SerializedMessage : CompositeData {
  StringData Type{*this, "message_type"};
  ByteArrayData Data{*this, "message_data"};
};

struct SerializedMessages : CompositeData {
  ListData<SerializedMessage> Messages{*this, "messages", MaxInt};
};

MessagePointer Build(const std::string& type, const Shared::Metadata& metadata) {
  auto built = Shared::BuildUserRoomMessage(metadata, type, true);
  if (!dynamic_cast<Shared::UserMessage*>(built.get())) return nullptr;
  return MessagePointer(static_cast<Shared::UserMessage*>(built.release()));
}

Framework::Bytes ImageOf(const IData& data) {
  Framework::BinaryWriteStream stream;
  data.WriteBinary(stream);
  return stream.ToArray();
}

// Not where a value lies beyond its bounds.
bool CanBeSent(const IData& data) {
  try {
    return !ImageOf(data).empty();
  } catch (const Framework::ArgumentError&) {
    return false;
  }
}

// False also where something is left over.
bool ReadExactly(IData& data, std::span<const std::uint8_t> image) {
  Framework::BinaryReadStream stream(image);
  return data.ReadImage(stream) && CanBeSent(data) && std::ranges::equal(ImageOf(data), image);
}

bool HaveRisingNumbers(const std::vector<MessagePointer>& messages) {
  const auto number = [](const MessagePointer& message) { return message->Index.Value(); };
  return std::ranges::adjacent_find(messages, std::greater_equal(), number) == messages.end();
}

SavedMessages ReadFile(const IValue& file, const Shared::Metadata& metadata) {
  SavedMessages saved{file["account"].AsString(), file["configuration"].AsInt(), {}, {}};
  for (const IValue& entry : file["messages"].AsList()) {
    const std::string type = entry["type"].AsString();
    MessagePointer message = Build(type, metadata);
    if (message && message->ReadValue(entry["fields"]) && CanBeSent(*message)) {
      saved.Messages.push_back(std::move(message));
    } else {
      std::int64_t index = 0;
      entry["fields"].TryGetNode("message_index").TryAsLong(index);
      saved.Lost.push_back({index, fmt::format("{} {}", type, entry["fields"].ToString())});
    }
  }
  return saved;
}

}  // namespace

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
    // What this very configuration wrote can't be outdated.
    const bool isWhole = saved.Lost.empty() || saved.Configuration != metadata.Version;
    if (isWhole && HaveRisingNumbers(saved.Messages)) return saved;
  } catch (const Framework::Error&) {
  }
  return std::nullopt;
}

std::optional<SavedMessages> DeserializeImages(std::span<const std::uint8_t> bytes, std::string_view owner,
                                               const Shared::Metadata& metadata) {
  const std::string configuration = fmt::format("\n{}\n", metadata.Version);
  SerializedMessages file;
  if (!ReadExactly(file, bytes)) return std::nullopt;
  if (file.Messages.Count() == 0) return SavedMessages();  // whoever's they were
  if (!owner.ends_with(configuration)) return std::nullopt;
  SavedMessages saved{std::string(owner.substr(0, owner.size() - configuration.size())), metadata.Version, {}, {}};
  for (const SerializedMessage& entry : file.Messages) {
    MessagePointer message = Build(entry.Type.Value().value_or(""), metadata);
    if (!message || !ReadExactly(*message, entry.Data.Value().value_or(Framework::Bytes()))) return std::nullopt;
    saved.Messages.push_back(std::move(message));
  }
  return HaveRisingNumbers(saved.Messages) ? std::optional(std::move(saved)) : std::nullopt;
}

}  // namespace Zendrik::Game::MessagesSerializer
