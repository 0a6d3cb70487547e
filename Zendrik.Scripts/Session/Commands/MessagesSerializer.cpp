#include "Zendrik.Scripts/Session/Commands/MessagesSerializer.h"

#include <algorithm>

#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"

namespace Zendrik::Game::MessagesSerializer {
namespace {

using namespace Framework::Replication;

struct SerializedMessage : CompositeData {
  StringData Type{*this, "message_type"};
  ByteArrayData Data{*this, "message_data"};
};

struct SerializedMessages : CompositeData {
  ListData<SerializedMessage> Messages{*this, "messages", MaxInt};
};

Framework::Bytes ImageOf(const IData& data) {
  Framework::BinaryWriteStream stream;
  data.WriteBinary(stream);
  return stream.ToArray();
}

// False also where something is left over, or a value lies beyond its bounds.
bool ReadExactly(IData& data, std::span<const std::uint8_t> image) {
  Framework::BinaryReadStream stream(image);
  try {
    return data.ReadImage(stream) && std::ranges::equal(ImageOf(data), image);
  } catch (const Framework::ArgumentError&) {
    return false;
  }
}

}  // namespace

Framework::Bytes Serialize(std::span<const Shared::UserMessage* const> messages) {
  SerializedMessages file;
  for (const Shared::UserMessage* message : messages) {
    SerializedMessage& entry = file.Messages.Add();
    entry.Type.SetValue(std::string(message->Type()));
    entry.Data.SetValue(ImageOf(*message));
  }
  return ImageOf(file);
}

std::optional<Messages> Deserialize(std::span<const std::uint8_t> bytes, const Shared::Metadata& metadata) {
  SerializedMessages file;
  if (!ReadExactly(file, bytes)) return std::nullopt;
  Messages messages;
  for (const SerializedMessage& entry : file.Messages) {
    if (!entry.Type.Value() || !entry.Data.Value()) return std::nullopt;
    auto built = Shared::BuildUserRoomMessage(metadata, *entry.Type.Value(), true);
    auto* message = dynamic_cast<Shared::UserMessage*>(built.get());
    if (!message || !ReadExactly(*message, *entry.Data.Value())) return std::nullopt;
    if (!messages.empty() && message->Index.Value() <= messages.back()->Index.Value()) return std::nullopt;
    messages.emplace_back(static_cast<Shared::UserMessage*>(built.release()));
  }
  return messages;
}

}  // namespace Zendrik::Game::MessagesSerializer
