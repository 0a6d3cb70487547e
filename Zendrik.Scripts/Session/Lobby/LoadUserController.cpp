#include "Zendrik.Scripts/Session/Lobby/LoadUserController.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/ConnectionInit.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"

namespace Zendrik::Game {

const Services<LoadUserController> services;

// Loads the player's state from the server, and makes it active. Returns false after a failure.
Awaiter<bool> LoadUserController::Load() {
  // The server says which command it expects next. The queue sends nothing before it knows this.
  const std::optional<ConnectionInit> init = co_await InitConnection(_commands, _user.Metadata().Version, _exceptions);
  if (!init) co_return false;  // InitConnection has told the player, or loads the game anew
  _commands.SetCommandIndex(init->CommandIndex);
  _info.ServerCheatsEnabled = init->ServerCheatsEnabled;

  // Ask for the state. If the reply is "duplicate", the server has already answered, but the answer got lost with the
  // connection. Then ask again.
  constexpr int maxRequests = 8;
  Framework::Reply reply = co_await _commands.Send<Shared::GetUserDataRequest>();
  for (int requests = 1; Replies::IsDuplicate(reply) && requests < maxRequests; ++requests) {
    reply = co_await _commands.Send<Shared::GetUserDataRequest>();
  }

  const bool wasRead = reply.IsRight() && reply.AsRight().IsDictionary() && _user.ReadValue(reply.AsRight());
  if (!wasRead) {
    _exceptions.Process(
        LoadingExceptionParameters(reply.IsLeft() ? reply.AsLeft().ToString() : "The player's state can't be read"));
    // If there is a state that can't be read, the stored configuration may be damaged. Without this file, the next
    // start downloads it again.
    if (reply.IsRight()) SaveExtension::RemoveFile(SaveExtension::CachedMetadataVersion);
    co_return false;
  }

  // Set the clock by the server's time. Then let the state change by itself, such as when an event begins. If
  // `_isActive` is true, Dispose stops these changes.
  _time.UpdateTimeShift(_user.Time().Now());
  _isActive = true;
  _user.ActivateAll();
  _lobby.Outdated.reset();  // the server has accepted this version of the rules
  co_return true;
}

void LoadUserController::Dispose() {
  if (_isActive) _user.DeactivateAll();
}

}  // namespace Zendrik::Game
