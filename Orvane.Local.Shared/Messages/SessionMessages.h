#pragma once

#include "Orvane.Local.Shared/Messages/UserMessage.h"

// What opens a session with the game server, and opens it again after the line was cut.
namespace Zendrik::Shared {

// Answered with the number that the server expects of the next message, and whether it offers developers' features.
struct ConnectionInitRequest : UserMessage {
  IntData DataVersion{*this, "data_version", 0, MaxInt};
  IntData MetadataVersion{*this, "metadata_version", 0, MaxInt};

  ConnectionInitRequest() = default;
  ConnectionInitRequest(std::int32_t dataVersion, std::int32_t metadataVersion) {
    DataVersion.SetValue(dataVersion);
    MetadataVersion.SetValue(metadataVersion);
  }

  std::string_view Type() const override { return "connection_init_request"; }
  bool IsSaved() const override { return false; }
};

// Answered with the player's whole state.
struct GetUserDataRequest : UserMessage {
  std::string_view Type() const override { return "get_user_data_request"; }
};

struct SoftReconnectedRequest : UserMessage {
  std::string_view Type() const override { return "soft_reconnected_request"; }
  bool IsSaved() const override { return false; }
};

}  // namespace Zendrik::Shared
