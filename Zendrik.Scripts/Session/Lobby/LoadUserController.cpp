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

Awaiter<bool> LoadUserController::Load() {
  // The server says which command it expects next. The queue sends nothing before it knows this.
  const std::optional<ConnectionInit> init = co_await InitConnection(_commands, _user.Metadata().Version, _exceptions);
  if (!init) co_return false;  // InitConnection has told the player, or loads the game again
  _commands.SetCommandIndex(init->CommandIndex);
  _info.ServerCheatsEnabled = init->ServerCheatsEnabled;

  const Framework::Reply reply = co_await RequestState();
  if (!TryRead(reply)) co_return false;

  _time.UpdateTimeShift(_user.Time().Now());  // sets the client's clock by the server's time
  _isActive = true;                           // Dispose will call DeactivateAll
  _user.ActivateAll();                        // from now on, the state changes by itself, such as when an event begins

  // The server has accepted the client's rules, so it no longer matters which version it refused earlier.
  _lobby.Outdated.reset();
  co_return true;
}

Awaiter<Framework::Reply> LoadUserController::RequestState() {
  constexpr int maxRequests = 8;
  Framework::Reply reply = co_await _commands.Send<Shared::GetUserDataRequest>();

  // If the connection is lost, the queue sends the request again. If the server had already answered it, it only says
  // "duplicate" now, without the state. So make a new request. The same may happen to this one.
  for (int requests = 1; Replies::IsDuplicate(reply) && requests < maxRequests; ++requests) {
    reply = co_await _commands.Send<Shared::GetUserDataRequest>();
  }
  co_return reply;
}

bool LoadUserController::TryRead(const Framework::Reply& reply) {
  if (reply.IsLeft()) {
    _exceptions.Process(LoadingExceptionParameters(reply.AsLeft().ToString()));
    return false;
  }

  const bool wasRead = reply.AsRight().IsDictionary() && _user.ReadValue(reply.AsRight());
  if (!wasRead) {
    _exceptions.Process(LoadingExceptionParameters("The player's state can't be read"));
    // The reason may be that the stored configuration is damaged. Without this file, the next start downloads the
    // configuration again.
    SaveExtension::RemoveFile(SaveExtension::CachedMetadataVersion);
  }
  return wasRead;
}

void LoadUserController::Dispose() {
  if (_isActive) _user.DeactivateAll();
}

}  // namespace Zendrik::Game
