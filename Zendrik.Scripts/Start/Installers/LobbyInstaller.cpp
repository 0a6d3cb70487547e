// The services that exist while the game runs, called the lobby. They sign the player in, connect to the game server,
// and load the player's state. The lobby also gets the objects that the start steps have created (LoadContext).

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

// The names of classes, and of groups of classes. The game creates an object of each class: these are the services.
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
    // The next services let the player choose how to sign in.
    {"AuthorizationSelectorModel"},
    {"SelectAuthorizationFieldController"},
    // The next services connect to the game server, and exchange messages with it.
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
    // The next services keep the time.
    {"TimersController"},
    {"TimeModel"},
    // The next services deal with invitations, and with the social networks that the player has connected.
    {"DeeplinkImageUrlService"},
    {"FriendDeepLinkController", EntryPoint},
    {"DeepLinkFacebookSharingService"},
    {"SocialBindingModel"},
    {"LoadBindingsController"},
    // The first of the next services lets the screens update what they show in each frame. The others sign the player
    // in, and load the player's state.
    {"ViewObserverController"},
    {"StartNetworkController"},
    {"LoadUserController"},
    {"NetworkCommandsSerializationController", EntryPoint},
    // The next services are shared by all scenes and screens.
    {"GizmosController"},
    {"ScenariosService"},
    {"ScenariosServiceController"},
    {"BlurServices"},
    {"CurrencyHoldController", EntryPoint},
    {"UniversalConfirmPopup"},
    {"CompletedBuildersModel"},
    // The next services load the avatars, which are the pictures of players.
    {"FakeAvatarsLoader"},
    {"HttpsAvatarLoader"},
    {"ViewDescriptionsAvatarLoader"},
    {"AvatarsService"},
    // The next services report how the game is played.
    {"Analytics", Itself},
    {"AnalyticsModel"},
    {"UserLoginAnalyticsObserver"},
    {"SendNetworkAnalyticsSystem"},
    {"GameStateSwitchAnalyticsController"},
    // The next services are created as soon as the game starts, and not only when somebody asks for them.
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
