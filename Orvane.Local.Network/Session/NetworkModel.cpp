/*
 * Drives the session by passing each step on to the host, the peer and the sign-in model.
 * NetworkModel::Stop leaves the session enabled, while Dispose also disables it and ends the
 * sign-in. HostModel does its work by running commands.
 */
#include "Orvane.Local.Network/Session/NetworkModel.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Network {

// IsActive stays as it is here, since only the returned command knows whether the host has
// started.
std::unique_ptr<Commands::StartHostCommand> HostModel::Start(Framework::AddressFamily family) {
  return Executing.Run<Commands::StartHostCommand>(family);
}

void HostModel::Stop() {
  Executing.Run<Commands::StopHostCommand>();
  IsActive = false;
}

NetworkModel::NetworkModel(NetworkAuthModel& authModel, const NetworkOptions& requests, INetworkLogger& logger)
    : AuthModel(authModel), UserPeer(NetworkSource::User, logger), RequestsModel(requests), _logger(logger) {
  Log("Constructor");
}

const std::string& NetworkModel::Uid() const {
  const std::optional<AuthData>& grant = AuthModel.AuthData().Value();
  if (!grant) throw Framework::InvalidOperationError("There is no grant for the game server.");
  return grant->Uid;
}

void NetworkModel::Start() {
  _isEnabled = true;
  UserPeer.Start();
  Log("Start()");
}

// As the session stays enabled, a state machine then starts another host.
void NetworkModel::Stop() {
  // Disconnect keeps the peer active and its connection data in place, unlike Dispose.
  if (UserPeer.IsActive()) UserPeer.Disconnect();
  Host.Stop();
  Log("Stop()");
}

void NetworkModel::Dispose() {
  // Cleared first, so that code which is called during the steps below already finds the session
  // disabled.
  _isEnabled = false;
  UserPeer.Dispose();
  AuthModel.Dispose();
  Host.Stop();
  Log("Dispose()");
}

void NetworkModel::Log(const char* operation) const {
  _logger.Debug(fmt::format("[NetworkModel] {0} | isEnabled={1} hostActive={2} userPeerActive={3}", operation,
                            _isEnabled, Host.IsActive, UserPeer.IsActive()));
}

}  // namespace Network
