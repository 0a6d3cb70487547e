#pragma once

#include <memory>
#include <string_view>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// Both functions create an empty message from the name with which it is sent, such as "read_mail_request", or return
// null if there is no such message. All messages except "send_messages_request" are UserMessages.
namespace Zendrik::Shared {

// withDeveloperMessages includes the messages with which developers change a player's account (DeveloperMessages.h).
std::unique_ptr<Framework::Message> BuildUserRoomMessage(const Metadata& metadata, std::string_view type,
                                                         bool withDeveloperMessages);
// Only knows the messages with which developers change a player's account.
std::unique_ptr<Framework::Message> TryBuildCheatMessage(std::string_view type, const Metadata& metadata);

}  // namespace Zendrik::Shared
