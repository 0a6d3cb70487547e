#pragma once

#include "Orvane.Local.Shared/Messages/UserMessage.h"

namespace Zendrik::Shared {

// The first message of a session. The server answers with the number that the next message must have, and says whether
// its features for developers are switched on.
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

struct GetUserDataRequest : UserMessage {
  std::string_view Type() const override { return "get_user_data_request"; }
};

// Tells the server that the client is connected again and goes on with the same session.
struct SoftReconnectedRequest : UserMessage {
  std::string_view Type() const override { return "soft_reconnected_request"; }
  bool IsSaved() const override { return false; }
};

}  // namespace Zendrik::Shared
