#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Network/Commands/NetworkCommand.h"
#include "Orvane.Tools/Controllers/Controllers.h"

namespace Network {

class NetworkCommandController final : public Tools::IController {
 public:
  NetworkCommandController(NetworkContext& context, NetworkModel& model, NetworkComponent& component)
      : _context(context), _model(model), _component(component) {}

  void Activate() override;
  void Deactivate() override;

 private:
  void Run(Commands::INetworkCommand& command);

  NetworkContext& _context;
  NetworkModel& _model;
  NetworkComponent& _component;
  Framework::Subscription _host;
  Framework::Subscription _userPeer;
  Framework::Subscription _auth;
};

}  // namespace Network
