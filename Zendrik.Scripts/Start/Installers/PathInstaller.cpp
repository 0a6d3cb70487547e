// The services of the board, and those of a chance card that is shown on top of it. When the player comes to the board,
// the services of the board are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

// The game creates an object of each of these classes, and groups of classes.
const StateInstaller<PathInstaller, PathState> pathInstaller({
    {"PathScopesManagerInitializer"},
    // For the panels at the edges:
    {"LoadPathUIController"},
    {"MenuPanelController"},
    {"BottomPanelUIModel"},
    {"BottomPanelStateMachineController", EntryPoint},
    {"BottomPanelUIPresenterController"},
    {"ChatPanelVirtualKeyBoardController"},
    // For what happens at each step:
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
    // For the roll, the bet and the walk:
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
    // For tiles, landscape and enemies:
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
    // For widgets, effects and popups:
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
    // For chance cards and boss fights:
    {"CardChanceRestoreStateController"},
    {"CardChanceEntryService"},
    {"CardChanceAwardApplyController"},
    {"LockStepByCardChanceModel", Itself},
    {"BossFightScreenViewFactory"},
    {"BossFightScreenEntryService"},
    {"BossFightScreenRestoreStateController"},
    {"CardChanceCheatsInitializer", EntryPoint},
    // PathScopeLoader comes after all other loaders of the board.
    {"PathScopeLoader"},
    {"PathStateBlockerCountersController"},
});

// These exist while a chance card is open, together with the components of the card's scene.
const Installer<CardChanceLifetimeScope> cardChanceInstaller({
    {"ChanceCardServices"},
    {"ChanceCardFactory"},
    {"ChanceCardController", EntryPoint},
    {"CardsRaycaster"},
    {"ChanceCardBackMaterialController", EntryPoint},
});

}  // namespace
}  // namespace Zendrik::Game
