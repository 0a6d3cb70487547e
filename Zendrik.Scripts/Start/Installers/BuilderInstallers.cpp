// The services of the player's base and of the workshop. When the player enters one of these places, its services are
// activated in the order of its table.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// A player's base is being built, being repaired, or complete. These services are needed in all three states.
BaseInstaller::Table InAnyBase(const BaseInstaller::Table& own) {
  BaseInstaller::Table table{
      {"BuilderFinishModel"},         {"CheckBuilderCameraInputController"},
      {"BuilderWelcomeUiController"}, {"NpcBubbleGiftController"},
      {"NpcBubbleTextController"},    {"NpcActionsController"},
      {"BuilderLightDataController"}, {"LeaveBuilderController"},
      {"BuilderProgressController"},
  };
  table.insert(table.end(), own.begin(), own.end());
  return table;
}

// These exist during the whole session, and work while the player builds their base.
const StateInstaller<BuilderInstaller, BuilderState> builderInstaller(InAnyBase({
    {"MainStoryLineController"},
    {"BuildingGroupQueue"},
    {"BuildingCardsHandler"},
    {"BuilderAnimationsController"},
    {"BuilderStateBlockerCountersController"},
    {"BuilderAudioController"},
    {"BuilderInitialFocusController"},
    {"BuilderPopupsController"},
    {"FlightToNextBase"},
    {"BuilderFinishController"},
    {"BuilderStartCutscenesController"},
    {"BuilderUiBlockController"},
    {"BuilderRaidHeistWidgetController"},
    {"BuilderIdleTriggerController"},
    {"EquipCraftingSwitchController"},
    {"ConstructionFinalScenarioController"},
}));

// The game creates an object of each of these classes while the player repairs their base after raids.
const StateInstaller<FixingBuilderInstaller, FixingBuilderState> fixingBuilderInstaller(InAnyBase({
    {"BuildingGroupQueue"},
    {"BuildingCardsHandler"},
    {"FixingBuilderController"},
    {"BuilderAnimationsController"},
    {"BuilderIdleTriggerController"},
}));

// These exist while the player visits a base that they have completed.
const StateInstaller<CompletedBuilderInstaller, CompletedBuilderState> completedBuilderInstaller(InAnyBase({
    {"BuilderIdleTriggerController"},
}));

// These exist while the player builds a weapon in the workshop.
const StateInstaller<EquipInstaller, EquipState> equipInstaller({
    {"EquipAnimationsController"},
    {"WeaponScreenController"},
});

}  // namespace
}  // namespace Zendrik::Game
