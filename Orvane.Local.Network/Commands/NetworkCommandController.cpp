#include "Orvane.Local.Network/Commands/NetworkCommandController.h"

#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"

namespace Network {

void NetworkCommandController::Activate() {
  _host = _model.Host.Executing.OnCall.Listen(Framework::On<&NetworkCommandController::Run>(this));
  _userPeer = _model.UserPeer.Executing.OnCall.Listen(Framework::On<&NetworkCommandController::Run>(this));
  _auth = _model.AuthModel.Executing.OnCall.Listen(Framework::On<&NetworkCommandController::Run>(this));
}

void NetworkCommandController::Deactivate() {
  _host = {};
  _userPeer = {};
  _auth = {};
}

void NetworkCommandController::Run(Commands::INetworkCommand& command) {
  const std::string name = Framework::TypeName(typeid(command));
  command.Execute(_context, _model, _component);
  _context.Logger.Debug("command: Network.Commands." + name);
}

}  // namespace Network
