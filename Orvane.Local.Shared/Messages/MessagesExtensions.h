#pragma once

#include <memory>
#include <string_view>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// Both functions create an empty message from the name with which it is sent, such as "read_mail_request". The content
// can then be read into it. They return null if there is no such message. All messages except "send_messages_request"
// are UserMessages.
namespace Zendrik::Shared {

// Creates a message that a client can send to the game server. If withDeveloperMessages is true, this includes the
// messages with which developers change a player's account (DeveloperMessages.h).
std::unique_ptr<Framework::Message> BuildUserRoomMessage(const Metadata& metadata, std::string_view type,
                                                         bool withDeveloperMessages);
// Creates a message with which developers change a player's account. Returns null for the names of all other messages.
std::unique_ptr<Framework::Message> TryBuildCheatMessage(std::string_view type, const Metadata& metadata);

}  // namespace Zendrik::Shared
