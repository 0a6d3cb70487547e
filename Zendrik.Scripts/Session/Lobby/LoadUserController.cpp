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
  const std::optional<ConnectionInit> init = co_await InitConnection(_commands, _user.Metadata().Version, _exceptions);
  if (!init) co_return false;
  _commands.SetCommandIndex(init->CommandIndex);
  _info.ServerCheatsEnabled = init->ServerCheatsEnabled;

  // A "duplicate" says that the answer with the state was lost on its way.
  constexpr int maxRequests = 8;
  Framework::Reply reply = co_await _commands.Send<Shared::GetUserDataRequest>();
  for (int requests = 1; Replies::IsDuplicate(reply) && requests < maxRequests; ++requests) {
    reply = co_await _commands.Send<Shared::GetUserDataRequest>();
  }
  if (reply.IsLeft() || !reply.AsRight().IsDictionary() || !_user.ReadValue(reply.AsRight())) {
    _exceptions.Process(
        LoadingExceptionParameters(reply.IsLeft() ? reply.AsLeft().ToString() : "The player's state can't be read"));
    // The configuration may be at fault, which no checksum tells: the next start fetches it anew.
    if (reply.IsRight()) SaveExtension::RemoveFile(SaveExtension::CachedMetadataVersion);
    co_return false;
  }
  _time.UpdateTimeShift(_user.Time().Now());
  _isActive = true;
  _user.ActivateAll();
  _lobby.Outdated.reset();
  co_return true;
}

void LoadUserController::Dispose() {
  if (_isActive) _user.DeactivateAll();
}

}  // namespace Zendrik::Game
