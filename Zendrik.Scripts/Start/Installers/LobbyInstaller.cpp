// The services that exist while the game runs, called the lobby. They sign the player in, connect to the game server,
// and load the player's state. The lobby also gets the objects that the start steps have created (LoadContext).

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

// The game creates an object of each of these classes, and groups of classes.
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
    // For the choice how to sign in:
    {"AuthorizationSelectorModel"},
    {"SelectAuthorizationFieldController"},
    // For the connection to the game server:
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
    // For the time:
    {"TimersController"},
    {"TimeModel"},
    // For invitations and social networks:
    {"DeeplinkImageUrlService"},
    {"FriendDeepLinkController", EntryPoint},
    {"DeepLinkFacebookSharingService"},
    {"SocialBindingModel"},
    {"LoadBindingsController"},
    {"ViewObserverController"},  // lets the screens update what they show in each frame
    // For the player's state:
    {"StartNetworkController"},
    {"LoadUserController"},
    {"NetworkCommandsSerializationController", EntryPoint},
    // For all scenes and screens:
    {"GizmosController"},
    {"ScenariosService"},
    {"ScenariosServiceController"},
    {"BlurServices"},
    {"CurrencyHoldController", EntryPoint},
    {"UniversalConfirmPopup"},
    {"CompletedBuildersModel"},
    // For avatars, the pictures of players:
    {"FakeAvatarsLoader"},
    {"HttpsAvatarLoader"},
    {"ViewDescriptionsAvatarLoader"},
    {"AvatarsService"},
    // For reports how the game is played:
    {"Analytics", Itself},
    {"AnalyticsModel"},
    {"UserLoginAnalyticsObserver"},
    {"SendNetworkAnalyticsSystem"},
    {"GameStateSwitchAnalyticsController"},
    // With EntryPoint, a service is created at once, and not only when somebody asks for it.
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
