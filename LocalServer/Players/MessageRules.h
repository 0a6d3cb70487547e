#pragma once

#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Users/IUser.h"

// What each message does to its sender's state. False where it is refused, as are all that have no rule here. A feature
// adds its messages to the list in MessageRules.cpp.
namespace LocalServer {

bool RunMessage(Zendrik::Shared::IUser& user, const Zendrik::Shared::UserMessage& message);
bool RunDeveloperMessage(Zendrik::Shared::IUser& user, const Zendrik::Shared::UserMessage& message);

}  // namespace LocalServer
