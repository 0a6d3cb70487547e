// The services that exist as long as the application runs, even if the game reloads, and those that load the game. The
// objects that the first scene names are services too.

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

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
    // Sound and loading
    {"AudioReferences", Itself},
    {"AudioManager"},
    {"AudioController"},
    {"LoadModelController", Itself},
    {"LoadModelControllerWrapper", EntryPoint},
    {"ExceptionsModel"},
    // Models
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
    // The SDKs of outside services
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
    // Social networks and links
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

// The services that exist only while the start steps run. Their order has no meaning here: LoadController.cpp has it.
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
