// The services of the lobby. They sign the player in, connect to the game server, and load the player's state. What the
// start steps have put into the LoadContext belongs to the lobby too.

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

const Installer<LobbyInstaller> lobbyInstaller({
    {"Timers"},
    {"ClientData"},
    {"CompositeSceneStateDependenceFilter"},
    {"SessionLifetimeScopeService"},
    {"BuilderSceneCardsModel", Itself},
    {"NextBuilderDescriptionContext"},
    {"FeatureTutorialChecker"},
    {"PublicIdProvider"},
    {"ChatsData"},
    {"ChatController", EntryPoint},
    // The choice of a sign-in
    {"AuthorizationSelectorModel"},
    {"SelectAuthorizationFieldController"},
    // The session with the game server
    {"EngineNetworkLogger"},
    {"NetworkErrorsModel"},
    {"NetworkAuthModelWrapper"},
    {"KeyStore"},
    {"NetworkModel"},
    {"DnsModel"},
    {"NetworkContextWrapper"},
    {"NetworkComponentWrapper"},
    {"UserCommandChannel"},
    {"CommandManagerModel"},
    {"ClientEvents"},
    {"NetworkCommandController"},
    {"UserEntityController"},
    {"CheckConnectionController"},
    {"ConnectionTimeoutController"},
    {"NetworkCriticalErrorController"},
    {"NetworkHostUpdateSystemWrapper"},
    {"NetworkPeerUpdateSystemWrapper"},
    {"StateMachineModel<HostState>"},
    {"StateMachineModel<NetworkAuthState>"},
    {"StateMachineModel<NetworkPeerState>"},
    {"NetworkStateMachineWrapper"},
    {"NetworkStatMachineLogController"},
    {"NetworkAuthStateMachineWrapper"},
    {"NetworkPeerStateMachineWrapper"},
    {"NetworkPeerStatMachineLogController"},
    // Time
    {"TimersController"},
    {"TimeModel"},
    // Social
    {"DeeplinkImageUrlService"},
    {"FriendDeepLinkController", EntryPoint},
    {"DeepLinkFacebookSharingService"},
    {"SocialBindingModel"},
    {"LoadBindingsController"},
    // Loading the player
    {"ViewObserverController"},
    {"StartNetworkController"},
    {"LoadUserController"},
    {"NetworkCommandsSerializationController", EntryPoint},
    // Scenes and screens
    {"GizmosController"},
    {"ScenariosService"},
    {"ScenariosServiceController"},
    {"BlurServices"},
    {"CurrencyHoldController", EntryPoint},
    {"UniversalConfirmPopup"},
    {"CompletedBuildersModel"},
    // Avatars
    {"FakeAvatarsLoader"},
    {"HttpsAvatarLoader"},
    {"ViewDescriptionsAvatarLoader"},
    {"AvatarsService"},
    // Analytics
    {"Analytics", Itself},
    {"AnalyticsModel"},
    {"UserLoginAnalyticsObserver"},
    {"SendNetworkAnalyticsSystem"},
    {"GameStateSwitchAnalyticsController"},
    // Entry points
    {"ControllersEntryPointDispatcher", EntryPoint},
    {"LobbyController", EntryPoint},
    {"ExceptionHandleController", EntryPoint},
    {"LogMessageExceptionController", EntryPoint},
    {"ProductWaitActionHandler", EntryPoint},
    {"ProfanityController", EntryPoint},
    {"AvatarsController", EntryPoint},
});

}  // namespace
}  // namespace Zendrik::Game
