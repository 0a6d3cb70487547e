#pragma once

#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Users/IUser.h"

// What the plain messages do to their sender's state, whose clock stands at their time. False where one is refused, as
// are all that have no rule here or in a feature (LocalServer/Feature.h).
namespace LocalServer {

bool RunMessage(Zendrik::Shared::IUser& user, const Zendrik::Shared::UserMessage& message);
bool RunDeveloperMessage(Zendrik::Shared::IUser& user, const Zendrik::Shared::UserMessage& message);

}  // namespace LocalServer
