/*
 * Runs the client's side of the lobby without the rest of the game, for tests that bring their own
 * servers. The root scope is built once from instances and named services, and each Open fills a
 * new LoadContext and opens a lobby scope beneath it. After that the owner calls Step for each
 * frame, which moves the device's clock, logs in as a guest when asked and runs the application.
 * Errors and wishes for a reload are only recorded, so that the test decides what follows.
 */
#pragma once

#include "Engine/Application/Application.h"
#include "LocalServer/Tests/Client.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"
#include "Zendrik.Scripts/Common/Settings/StartOptions.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"

namespace Zendrik::Game {

// A client of this wing alone: it has the lobby and the session, and what they need of the root and of the start steps.
struct LobbyClient : ILobbyReloadController {
  // The body runs when the members are built, so Root can already be asked for its services.
  explicit LobbyClient(const std::filesystem::path& folder) : Application({folder, "Content"}) {
    Root.Resolve<AppClientInfo>().DeviceId = "device";
  }

  void Open(const std::string& url, std::shared_ptr<const Shared::Metadata> metadata) {
    auto context = std::make_unique<LoadContext>();
    auto clock = std::make_unique<LocalServer::LateNow>();
    // The plain pointer is taken before the context gets the clock, so that Step can still move
    // it. It is valid only as long as that context lives.
    Clock = clock.get();
    context->RealNow = std::move(clock);
    context->GameConfig = std::make_unique<GameConfig>(ClientConfig());
    context->GameConfig->InitializeQvUrl(url);
    context->Metadata = std::move(metadata);
    // Built from the context's own pointer, as the parameter has been moved from and is empty
    // here.
    context->User = std::make_unique<Shared::UserClientData>(*context->Metadata);
    context->Dns = std::make_unique<LocalServer::LoopbackDns>();
    context->HttpTransport = std::make_unique<Engine::EngineHttpTransport>(Application.Web(), std::chrono::seconds(5));
    // The protocol works on the transport made just above, so the two can't change places.
    context->HttpProtocol = std::make_unique<Framework::Http::HttpProtocol>(*context->HttpTransport);
    context->HostFactory = Network::CreateHostFactory(Params, HostNow);
    context->AuthToken = "auth_key";
    Scope = Root.Resolve<LobbyLifetimeScopeService>().Open(std::move(context));
  }
  // The device's clock gains so many milliseconds on the real one.
  void Step(std::chrono::milliseconds duration, double clockGains) {
    // Before the first Open there is neither a scope nor a clock, and just the frames are run.
    if (Scope) {
      Clock->Late += clockGains;
      auto& selector = Scope->Resolve<Network::AuthorizationSelectorModel>();
      // Takes the place of the player's tap: whenever a choice of login is offered, it is the
      // guest's.
      if (selector.IsEnabled().Value()) selector.SetSelected(Network::SocialType::Guest);
    }
    Application.Frames().Step(duration);
  }
  // The loading state is kept in the root and not in the lobby, so it can be asked for without an
  // open scope.
  bool IsReady() {
    return Root.Resolve<GameLoadingStateProvider>().GameLoadingState.Value() == GameLoadStateType::GameReady;
  }
  // Needs an open scope. The reference belongs to that scope, so fetch it again after each Open
  // instead of keeping it.
  Shared::IUser& User() { return Scope->Resolve<Shared::IUser>(); }

  // Nothing is reloaded here; the test reads the count and calls Open itself.
  void Reload() override { ++Reloads; }
  void OnError(const ExceptionParameters& error) { Errors.push_back(error.ToString()); }

  // The order of the members matters: Root's builder uses those above it, Listening needs Root,
  // and destruction goes the other way, with Application last.
  Engine::Application Application;
  Framework::RealNow HostNow;
  Network::ConnectionParams Params;
  Network::NetworkOptions Options;
  StartOptions Start;
  GameSettings Settings;
  // Has nothing to load, so its awaiter is complete at once and the start is not held up.
  struct : ILoadBindingsController {
    Awaiter<> Load(CancellationToken) override { return Framework::ToAsync(); }
  } NoBindings;
  // Owned by the load context; null until the first Open.
  LocalServer::LateNow* Clock = nullptr;
  int Reloads = 0;
  std::vector<std::string> Errors;
  Engine::Scope Root{"Root", [this](Engine::ScopeBuilder& builder) {
                       // The options are read from a component in the scene, so one is made and
                       // filled before it is registered.
                       auto& options = Application.World().FirstScene().Add("Options").Add<StartOptionsContainer>();
                       options.Options = Start;
                       builder.AddInstance(options);
                       builder.AddInstance(Application.Web());
                       builder.AddInstance(Params);
                       builder.AddInstance(Options);
                       builder.AddInstance(Settings);
                       builder.AddInstance<ILoadBindingsController>(NoBindings);
                       // Registered under its interface, so the lobby's requests for a reload end
                       // up in this object's counter.
                       builder.AddInstance<ILobbyReloadController>(*this);
                       // Services are chosen by name, as in the installers' tables; a service that
                       // the lobby comes to need from the root has to be added here.
                       const Engine::ServiceRow table[] = {{"GamePauseStateProvider"},
                                                           {"GameLoadingStateProvider"},
                                                           {"RefusedActions"},
                                                           {"LobbyLifetimeScopeService"},
                                                           {"ExceptionsModel"},
                                                           {"AppClientInfo"},
                                                           {"SetNow"},
                                                           {"GameStateMachineModel"},
                                                           {"EngineNetworkLogger"},
                                                           {"HttpRequestModel"},
                                                           {"SdkJournal"},
                                                           {"LocalConsentSdk"},
                                                           {"LocalCrashReporter"},
                                                           {"LocalAnalyticsSdk"},
                                                           {"LocalAttributionSdk"},
                                                           {"LocalSocialLoginSdk"},
                                                           {"LocalSupportChatSdk"},
                                                           {"LocalPushSdk"},
                                                           {"LocalNotificationCenter"},
                                                           {"LocalSystemLinks"},
                                                           {"SocialServiceData"},
                                                           {"SocialServiceModel"},
                                                           {"AttributionDeepLinkReceiver"},
                                                           {"InvitationLinkGenerator"}};
                       builder.Add(table);
                     }};
  Framework::Subscription Listening =
      Root.Resolve<ExceptionsModel>().ExceptionReceived().OnCall.Listen(Framework::On<&LobbyClient::OnError>(this));
  Engine::Ref<Engine::Scope> Scope;
};

}  // namespace Zendrik::Game
