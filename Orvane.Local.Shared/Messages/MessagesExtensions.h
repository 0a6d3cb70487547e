#pragma once

#include <memory>
#include <string_view>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// From its name on the wire to an empty message, into which an image can be read. Null for a name that is none. All but
// "send_messages_request" are UserMessages.
namespace Zendrik::Shared {

std::unique_ptr<Framework::Message> BuildUserRoomMessage(const Metadata& metadata, std::string_view type,
                                                         bool withDeveloperMessages);
std::unique_ptr<Framework::Message> TryBuildCheatMessage(std::string_view type, const Metadata& metadata);

}  // namespace Zendrik::Shared
