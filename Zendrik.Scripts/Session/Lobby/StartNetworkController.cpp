#include "Zendrik.Scripts/Session/Lobby/StartNetworkController.h"

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Network/SignIn/SocialService.h"
#include "Orvane.Tools/Awaiting/Waits.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

namespace Zendrik::Game {

namespace {

constexpr std::int64_t MaxWait = 30'000;

}  // namespace

const Services<StartNetworkController> services;

Awaiter<> StartNetworkController::Start() {
  Network::NetworkAuthModel& auth = _model.AuthModel;
  Network::Token token = co_await auth.RequestLoadToken();
  if (!token) {
    token = co_await auth.RequestNewToken();
    co_await _waiter.Create(auth.SaveToken(*token));
  }
  auth.SetToken(*token);
  _socialServices.CheckExistingAuthorization(token->Type);
  _model.Start();
  _late.Start(TellWhenLate());
  co_await Tools::WaitForTrue(_waiter, _model.UserPeer.IsConnected());
  _late.Stop();
}

Awaiter<> StartNetworkController::TellWhenLate() {
  constexpr std::int64_t second = 1000;
  for (std::int64_t waited = 0; waited < MaxWait;) {
    co_await _timers.StartTimer(_timers.Now() + second);
    // A player whom the accounts don't know any more may be choosing how to sign in.
    if (_model.AuthModel.Token().Value()) waited += second;
  }
  _exceptions.Process(NetworkExceptionParameters("The game server has not let the player in"));
}

void StartNetworkController::Dispose() {
  _late.Stop();
  _waiter.Dispose();
  _model.Dispose();
  _component.Dispose();
}

}  // namespace Zendrik::Game
