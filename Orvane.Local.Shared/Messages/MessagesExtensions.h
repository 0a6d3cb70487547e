#pragma once

#include <memory>
#include <string_view>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

// Both functions create an empty message from the name with which it is sent, such as "read_mail_request". The content
// can then be read into it. They return null if there is no such message. All messages except "send_messages_request"
// are UserMessages.
namespace Zendrik::Shared {

// Knows the developers' messages (DeveloperMessages.h) only if withDeveloperMessages is true.
std::unique_ptr<Framework::Message> BuildUserRoomMessage(const Metadata& metadata, std::string_view type,
                                                         bool withDeveloperMessages);
// Only knows the developers' messages.
std::unique_ptr<Framework::Message> TryBuildCheatMessage(std::string_view type, const Metadata& metadata);

}  // namespace Zendrik::Shared
