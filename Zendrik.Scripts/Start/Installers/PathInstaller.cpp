// The services of the board, and those of a chance card that is shown on top of it. When the player comes to the board,
// the services of the board are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

using enum Engine::As;

// The names of classes, and of groups of classes. The game creates an object of each class: these are the services.
const StateInstaller<PathInstaller, PathState> pathInstaller({
    {"PathScopesManagerInitializer"},
    // The next services open the panels at the edges of the board.
    {"LoadPathUIController"},
    {"MenuPanelController"},
    {"BottomPanelUIModel"},
    {"BottomPanelStateMachineController", EntryPoint},
    {"BottomPanelUIPresenterController"},
    {"ChatPanelVirtualKeyBoardController"},
    // The next services play what happens at each step on the board.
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
    // The next services belong to the roll of the dice, the bet, and the walk that follows.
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
    // The next services build what is seen of the board: its tiles, its landscape and the enemies.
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
    // The next services show widgets, effects and popups on the board.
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
    // The next services play chance cards and the fights with bosses.
    {"CardChanceRestoreStateController"},
    {"CardChanceEntryService"},
    {"CardChanceAwardApplyController"},
    {"LockStepByCardChanceModel", Itself},
    {"BossFightScreenViewFactory"},
    {"BossFightScreenEntryService"},
    {"BossFightScreenRestoreStateController"},
    {"CardChanceCheatsInitializer", EntryPoint},
    // PathScopeLoader loads the tiles, the landscape and the enemies. It comes after all other loaders of the board.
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
