// The services of the board, and those of a chance card that is shown on top of it. When the player comes to the board,
// its services are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

const StateInstaller<PathInstaller, PathState> pathInstaller({
    {"PathScopesManagerInitializer"},
    // Panels
    {"LoadPathUIController"},
    {"MenuPanelController"},
    {"BottomPanelUIModel"},
    {"BottomPanelStateMachineController", EntryPoint},
    {"BottomPanelUIPresenterController"},
    {"ChatPanelVirtualKeyBoardController"},
    // Steps
    {"PathAnimationsController"},
    {"CollectCardsController"},
    {"Revival"},
    {"StepScenarioGenerator"},
    {"MiniEventsWindowStartController"},
    {"OutgoingHeistController"},
    {"HeistCameraSystem"},
    {"OutgoingRaidController"},
    {"MakeStepController"},
    {"CharacterLookController"},
    {"PvpBeginScenarioGenerator", Itself},
    {"PvpEndScenarioGenerator"},
    {"PvpStartController"},
    {"ApplyOldPvpResultsController"},
    // Dice
    {"DiceIndexesUpdateController"},
    {"DailyRewardsViewModelControllerPathStateWrapper"},
    {"PathIdleTriggerController"},
    {"TileActivityEndTriggerController"},
    {"MovementSpeedProvider"},
    {"MovementSpeedAnimatorController"},
    {"DiceRollScenarioGenerator", Itself},
    {"DiceRollController"},
    {"EnergySituationalPackController"},
    {"RateController"},
    {"PathCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<PathState>"},
    {"DisableChangeDiceRollRangeController"},
    {"PathEnvironmentController"},
    // What is seen of the path
    {"TileSelector"},
    {"PathRootProvider"},
    {"TileViewStatesProvider"},
    {"PathAreaViewDescriptionProvider"},
    {"PoolManagerInitializer"},
    {"ChunkFactory"},
    {"TileViewFactory"},
    {"TileWeightLabels"},
    {"ChunksManager"},
    {"PathViewManager"},
    {"PathSplineProvider"},
    {"EnemiesViewService"},
    {"RuntimePoolManager"},
    {"RuntimePropsGenerator"},
    {"ChunkViewFactory"},
    // Widgets, effects and popups
    {"PvpNotifyWidgetViewModel"},
    {"PvpNotifyWidgetUIFactory"},
    {"BossTileAudioController"},
    {"CharacterEffectsViewModel"},
    {"CharacterEffectsController"},
    {"NewLocationWidgetViewFactory"},
    {"RaidHeistWidgetViewFactory"},
    {"NewLocationWidgetController"},
    {"PathRaidHeistWidgetController"},
    {"NewLocationPopupViewModel", Itself},
    {"NewLocationPopupViewFactory"},
    {"NewLocationPopupController"},
    {"ZombiePowerWidgetViewFactory"},
    {"ZombiePowerWidgetController"},
    {"SwitchToGlobalMapController"},
    {"NewFriendNotificationController"},
    {"CameraSwayLockByBlurController"},
    // Chance cards and bosses
    {"CardChanceRestoreStateController"},
    {"CardChanceEntryService"},
    {"CardChanceAwardApplyController"},
    {"LockStepByCardChanceModel", Itself},
    {"BossFightScreenViewFactory"},
    {"BossFightScreenEntryService"},
    {"BossFightScreenRestoreStateController"},
    {"CardChanceCheatsInitializer", EntryPoint},
    // The last loader
    {"PathScopeLoader"},
    {"PathStateBlockerCountersController"},
});

// The services that exist while a chance card is open. The components of the card's scene belong to them too.
const Installer<CardChanceLifetimeScope> cardChanceInstaller({
    {"ChanceCardServices"},
    {"ChanceCardFactory"},
    {"ChanceCardController", EntryPoint},
    {"CardsRaycaster"},
    {"ChanceCardBackMaterialController", EntryPoint},
});

}  // namespace
}  // namespace Zendrik::Game
