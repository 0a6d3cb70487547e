// Registers the classes of the network library as services of the lobby.

#include "Engine/Application/Application.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Network/Commands/NetworkCommandController.h"
#include "Orvane.Local.Network/Commands/SendMessageCommand.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Commands/CommandChannel.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Network/EngineNetworkLogger.h"
#include "Zendrik.Scripts/Session/Network/UserEntityController.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// The base constructor takes bare values: a token, a device id and a number of attempts. This
// wrapper picks them out of the objects that hold them, so that it can be built from whole
// services.
struct NetworkAuthModelWrapper final : Network::NetworkAuthModel {
  NetworkAuthModelWrapper(const LoadContext& context, const AppClientInfo& info,
                          const Network::ConnectionParams& params, Network::INetworkLogger& logger)
      : NetworkAuthModel(context.AuthToken, info.DeviceId, params.AuthAttempts, logger) {
    // Runs after the base class is built. The log gets the result of DeviceDigest, not DeviceId
    // itself, which goes only to the base class.
    logger.Debug("DeviceId: " + info.DeviceDigest());
  }
};

// As above, but only HostFactory has to be taken out of the context.
struct NetworkComponentWrapper final : Network::NetworkComponent {
  NetworkComponentWrapper(const LoadContext& context, const Framework::INow& now, Network::INetworkLogger& logger)
      : NetworkComponent(context.HostFactory, now, logger) {}
};

// Passes its arguments on unchanged. Their order must match what NetworkContext expects between
// the braces.
struct NetworkContextWrapper final : Network::NetworkContext {
  NetworkContextWrapper(Framework::Timers& timers, Network::INetworkLogger& logger,
                        const Network::NetworkSettings& settings, Network::DnsModel& dns,
                        Network::NetworkErrorsModel& errors, Framework::Http::HttpProtocol& accounts,
                        Network::IDataStorage& tokenStorage, Network::AuthorizationSelectorModel& selector,
                        Network::ISocialServiceModel& socialServices)
      : NetworkContext{timers, logger, settings, dns, errors, accounts, tokenStorage, selector, socialServices} {}
};

// Sends the commands of the queue over the network library.
class UserCommandChannel final : public ICommandChannel {
 public:
  UserCommandChannel(Network::NetworkContext& context, const Network::NetworkModel& model,
                     Network::NetworkComponent& component)
      : _context(context), _model(model), _component(component) {}

  bool IsConnected() const override { return _model.UserPeer.IsConnected().Value(); }
  std::string Uid() const override { return _model.Uid(); }
  // Neither checks IsConnected nor repeats a failed message: the caller counts the attempts, and
  // the number goes on to Execute as it is. The result goes through _tasks, which belongs to this
  // channel.
  Awaiter<Framework::Reply> Request(const Framework::Message& message, int attempt) override {
    return _tasks.Own(Network::Commands::SendMessageCommand(Network::NetworkSource::User, message)
                          .Execute(_context, _component, attempt));
  }

 private:
  // The channel doesn't own these three objects, so they must outlive it.
  Network::NetworkContext& _context;
  const Network::NetworkModel& _model;
  Network::NetworkComponent& _component;
  Framework::Tasks _tasks;
};

// Stops the game when the network library reports an error that it can't deal with by itself.
class NetworkCriticalErrorController final : public Tools::IController {
 public:
  NetworkCriticalErrorController(Network::NetworkErrorsModel& errors, ExceptionsModel& exceptions)
      : _errors(errors), _exceptions(exceptions) {}

  // Listening starts here and not in the constructor, so this handler misses errors reported
  // earlier.
  void Activate() override {
    _received = _errors.CriticalErrorReceived.OnCall.Listen(
        Framework::On<&NetworkCriticalErrorController::OnCriticalErrorReceived>(this));
  }
  // An empty subscription replaces the old one, which ends the listening. Activate can then
  // subscribe anew.
  void Deactivate() override { _received = {}; }

 private:
  void OnCriticalErrorReceived(const std::string& text) {
    // The comparison is exact: "not_stored" gives NotStoredParameters, while "Not_stored" or an
    // empty text gives NetworkExceptionParameters. Both receive the text.
    _exceptions.Process(text == "not_stored" ? NotStoredParameters(text) : NetworkExceptionParameters(text));
  }

  Network::NetworkErrorsModel& _errors;
  ExceptionsModel& _exceptions;
  Framework::Subscription _received;
};

// The wrappers are listed instead of their base classes, though users such as UserCommandChannel
// ask for the base. Being const, this variable is local to its file, so other files of the
// namespace can also define "services".
const Services<EngineNetworkLogger, Network::AuthorizationSelectorModel, Network::NetworkErrorsModel,
               NetworkAuthModelWrapper, Network::NetworkModel, Network::DnsModel, NetworkContextWrapper,
               NetworkComponentWrapper, UserCommandChannel, Shared::ClientEvents, Network::NetworkCommandController,
               NetworkCriticalErrorController>
    services;

// The files in which the player's sign-in is stored.
const Engine::ServiceGroup keyStore("KeyStore", [](Engine::ScopeBuilder& builder) {
  // The folder is read when this function runs, not when keyStore is defined. The builder takes
  // over the storage.
  builder.AddOwned(std::make_unique<Network::FileSystemStorage>(Engine::Application::Current().Data()));
});

// Handles what the game server sends by itself.
const Engine::ServiceGroup userEntity("UserEntityController", [](Engine::ScopeBuilder& builder) {
  // A factory is needed because UserPeer and ReadOnly() are parts of services. The controller
  // keeps references to them and to the events, so their owners must outlive it.
  builder.AddFactory<UserEntityController>([](Engine::Scope& scope) {
    return std::make_unique<UserEntityController>(scope.Resolve<Network::NetworkModel>().UserPeer,
                                                  scope.Resolve<Shared::ClientEvents>(),
                                                  scope.Resolve<Shared::IUser>().ReadOnly());
  });
});

}  // namespace Zendrik::Game
