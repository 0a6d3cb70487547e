#include "Zendrik.Scripts/Session/Lobby/StartNetworkController.h"

#include "Orvane.Local.Network/Session/NetworkComponent.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Network/SignIn/SocialService.h"
#include "Orvane.Tools/Awaiting/Waits.h"

namespace Zendrik::Game {

const Services<StartNetworkController> services;

Awaiter<> StartNetworkController::Start() {
  // A token proves who the player is. If none is stored on this device, the player has to sign in to get one.
  Network::NetworkAuthModel& auth = _model.AuthModel;
  Network::Token token = co_await auth.RequestLoadToken();
  if (!token) {
    token = co_await auth.RequestNewToken();
    co_await _waiter.Create(auth.SaveToken(*token));  // _waiter ends the wait if the lobby is closed
  }
  auth.SetToken(*token);

  // If the player has signed in by a social network, log them in there too.
  _socialServices.CheckExistingAuthorization(token->Type);

  _model.Start();
  co_await Tools::WaitForTrue(_waiter, _model.UserPeer.IsConnected());
}

void StartNetworkController::Dispose() {
  _waiter.Dispose();
  _model.Dispose();
  _component.Dispose();
}

}  // namespace Zendrik::Game
