#pragma once

#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Users/IUser.h"

// The rules for simple messages, which change only their sender's state. Messages that need more are answered by a
// feature (LocalServer/Feature.h).
namespace LocalServer {

// Returns false if the message is refused, or if there is no rule for it here. If the message has a time, set the
// user's clock to this time first.
bool RunMessage(Zendrik::Shared::IUser& user, const Zendrik::Shared::UserMessage& message);
// Only developers may send these messages, to cheat. Returns false for all others.
bool RunDeveloperMessage(Zendrik::Shared::IUser& user, const Zendrik::Shared::UserMessage& message);

}  // namespace LocalServer
