// The services that exist as long as the application runs, even if the game reloads, and those that load the game. The
// file of the first scene lists some more.

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

// The game creates an object of each of these classes, and groups of classes.
const Installer<RootLifetimeScope> rootInstaller({
    {"ScreenContext"},
    {"ScreenFaderUIPresenter"},
    {"PrimaryViewModels"},
    {"CounterRewardPriority"},
    {"CheatsExecutionService"},
    {"GamePauseStateProvider"},
    {"DummyLogger"},
    {"GameLoadingStateProvider"},
    {"RefusedActions"},
    {"LobbyLifetimeScopeService"},
    {"SceneManager", Itself},
    // For sounds and content:
    {"AudioReferences", Itself},
    {"AudioManager"},
    {"AudioController"},
    {"LoadModelController", Itself},
    {"LoadModelControllerWrapper", EntryPoint},
    {"ExceptionsModel"},
    // For the whole application:
    {"AppClientInfo"},
    {"ClientConfigProvider", Itself},
    {"ClientBotNamesProvider", Itself},
    {"ClientBotAvatarsProvider", Itself},
    {"AllAvatarsProvider"},
    {"ClientFakeUsersBytesProvider", Itself},
    {"TournamentBotsMapLoader", Itself},
    {"ClientProfanityRulesProvider"},
    {"ProfanityValidator", Itself},
    {"LoadModel", Itself},
    {"QuestsSaveData", Itself},
    {"LastBuildBuilderData", Itself},
    {"SavedUnreadMailboxData", Itself},
    {"SetNow"},
    {"PlayerPrefsWrapper", Itself},
    {"LoadProgressModel"},
    {"GameStateMachineModel"},
    {"EngineNetworkLogger"},
    {"HttpRequestModel"},
    {"BootstrapController", EntryPoint},
    {"FullDiskController", EntryPoint},
    {"InputService"},
    {"GameManagerController", EntryPoint},
    // The SDKs of outside services:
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
    // For social networks, and links that open the game:
    {"SocialServiceData"},
    {"SocialServiceModel"},
    {"SocialServiceController", EntryPoint},
    {"AttributionConversionController", EntryPoint},
    {"AttributionDeepLinkReceiver"},
    {"EngineDeepLinkReceiver"},
    {"DeepLinkManager", EntryPoint},
    {"InvitationLinkGenerator"},
    {"SharingService"},
    {"CollectionsService", Itself},
});

// The services that exist only while the start steps run. The steps don't run in this order, but in that of
// LoadController.cpp.
const Installer<LoadInstaller> loadInstaller({
    {"BlurServices"},
    {"UniversalConfirmPopup"},
    {"UnlockUIStep", Itself},
    {"CrashReporterStartStep", Itself},
    {"DevelopSelectServerStep", Itself},
    {"GetDeviceIdStep", Itself},
    {"InitializeUIStep", Itself},
    {"ATTrackingStep", Itself},
    {"InitializeCameraStep", Itself},
    {"DeviceQualitySettingStep", Itself},
    {"LoadClientConfigStep", Itself},
    {"InitSocialServiceDataStep", Itself},
    {"LoadGameSettingsStep", Itself},
    {"SelectServerAddressStep", Itself},
    {"AddressableContentInitializeStep", Itself},
    {"LoadAudioStep", Itself},
    {"LoadMetadataStep", Itself},
    {"SetTimeCreatingStep", Itself},
    {"ShowLicenseAgreementDialogStep", Itself},
    {"WuxConnectCreateStep", Itself},
    {"CreateOfflineConnectionStep", Itself},
    {"LoadAuthTokenStep", Itself},
    {"PrewarmingShaders", Itself},
    {"AdsConsentStep", Itself},
    {"PreloadStep", Itself},
    {"CheckEthernetConnectionStep", Itself},
    {"ConsentReaderStep", Itself},
    {"LoadController", EntryPoint},
    {"LoadExceptionHandleController", EntryPoint},
});

}  // namespace
}  // namespace Zendrik::Game
