#include "Zendrik.Scripts/Session/Lobby/Lobby.h"

#include "Engine/Application/Application.h"
#include "Engine/Frames/AwaiterScheduler.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/NetworkCommandsSerializationController.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/LoadUserController.h"
#include "Zendrik.Scripts/Session/Lobby/StartNetworkController.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/Scopes/Installer.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {

LobbyLifetimeScopeService::LobbyLifetimeScopeService(Engine::Scope& root)
    : _root(root),
      _quitting(
          Engine::Application::Current().Quitting.Listen(Framework::On<&LobbyLifetimeScopeService::Close>(this))) {}

// The lobby is the scope of all services that need a signed-in player.
Engine::Scope& LobbyLifetimeScopeService::Open(std::unique_ptr<LoadContext> context) {
  Close();
  _lobby = _root.CreateChild("Lobby", [&](Engine::ScopeBuilder& builder) {
    // The context is added first, so that it is destroyed last: the other services use what it owns.
    const LoadContext& loaded = builder.AddOwned(std::move(context));
    if (loaded.QualitySettingModel) builder.AddInstance(*loaded.QualitySettingModel);  // some tests go without it
    builder.AddInstance(*loaded.RealNow);
    builder.AddInstance(*loaded.GameConfig);
    builder.AddInstance(*loaded.Metadata);
    builder.AddInstance(*loaded.User);
    builder.AddInstance(*loaded.Dns);
    builder.AddInstance(*loaded.HttpProtocol);
    Install<LobbyInstaller>(builder);
  });
  return *_lobby;
}

void LobbyLifetimeScopeService::Close() {
  if (_lobby) _lobby->Dispose();
}

class LobbyController final : public IAsyncStartable, public IDisposable {
 public:
  LobbyController(Engine::Scope& lobby, SessionLifetimeScopeService& session, GameLoadingStateProvider& loadingState,
                  StartNetworkController& network, NetworkCommandsSerializationController& savedCommands,
                  LoadUserController& loadUser, ILoadBindingsController& bindings, All<ILobbyListener> listeners,
                  SceneManager* scenes)
      : _lobby(lobby),
        _scenes(scenes),
        _session(session),
        _loadingState(loadingState),
        _network(network),
        _savedCommands(savedCommands),
        _loadUser(loadUser),
        _bindings(bindings),
        _listeners(std::move(listeners)) {}

  // If a step fails, it has already told the player, or loads the game again.
  Awaiter<> StartAsync(CancellationToken token) override {
    using Framework::OrCancelled;
    _loadingState.GameLoadingState.SetValue(GameLoadStateType::LobbyLoad);
    for (ILobbyListener& listener : _listeners) co_await OrCancelled(listener.OnLobbyStarting(_lobby), token);
    token.ThrowIfCancelled();

    co_await OrCancelled(_network.Start(), token);

    // The bindings say with which social networks the account is connected. They are loaded in the background during
    // the next two steps.
    const Awaiter<> bindings = _bindings.Load(token);

    // The commands of the last run come first, so that the player's state contains their results.
    const bool wasSent = co_await OrCancelled(_savedCommands.SendSavedCommands(), token);
    if (!wasSent) co_return;
    const bool wasLoaded = co_await OrCancelled(_loadUser.Load(), token);
    if (!wasLoaded) co_return;

    co_await OrCancelled(bindings, token);
    token.ThrowIfCancelled();
    _session.LifetimeScope = _lobby.CreateChild("Session", Install<SessionInstaller>);
  }

  // Ends what belongs to no scope, and would otherwise go on after the lobby.
  void Dispose() override {
    Engine::AwaiterScheduler::StopAll();  // coroutines that wait for a later frame
    ProgressHelper::Destroy();            // the countdown that collects a prize
    for (ILobbyListener& listener : _listeners) Engine::Guard([&] { listener.OnLobbyDisposed(); });
    if (_scenes) _scenes->CloseAll();
    ViewDescriptionManager::ReleaseAll();  // the loaded icons and names
  }

 private:
  Engine::Scope& _lobby;
  SceneManager* _scenes;
  SessionLifetimeScopeService& _session;
  GameLoadingStateProvider& _loadingState;
  StartNetworkController& _network;
  NetworkCommandsSerializationController& _savedCommands;
  LoadUserController& _loadUser;
  ILoadBindingsController& _bindings;
  const All<ILobbyListener> _listeners;
};

struct ProfanityController final : IStartable {
  explicit ProfanityController(Shared::ProfanityValidator* validator) : Validator(validator) {}
  void Start() override {
    if (Validator) Framework::Forget(Validator->Load());
  }

  Shared::ProfanityValidator* Validator;
};

const Services<LobbyLifetimeScopeService, SessionLifetimeScopeService, LobbyController, ProfanityController> services;

}  // namespace Zendrik::Game
