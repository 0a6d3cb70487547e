// The services of the player's own base. There is a table for each of its three states: while it is built, while it is
// repaired, and after it was finished. The workshop for weapons has a table too. When the player enters one of these
// places, the services are activated in the order of its table.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// A player's base is being built, being repaired, or complete. Returns the table of services for one of these three
// states: first the services that all states need, and then this state's own ones.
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

// The services that exist while the player builds their base: the game creates an object of each class that is named
// here. InAnyBase adds those that also exist while the base is repaired, and when it is complete.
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

// The services that exist while the player repairs their base after raids. InAnyBase adds those that all states of a
// base have.
const StateInstaller<FixingBuilderInstaller, FixingBuilderState> fixingBuilderInstaller(InAnyBase({
    {"BuildingGroupQueue"},
    {"BuildingCardsHandler"},
    {"FixingBuilderController"},
    {"BuilderAnimationsController"},
    {"BuilderIdleTriggerController"},
}));

// The services that exist while the player visits a base that they have completed.
const StateInstaller<CompletedBuilderInstaller, CompletedBuilderState> completedBuilderInstaller(InAnyBase({
    {"BuilderIdleTriggerController"},
}));

// The services that exist while the player builds a weapon in the workshop: the game creates an object of each class
// that is named here.
const StateInstaller<EquipInstaller, EquipState> equipInstaller({
    {"EquipAnimationsController"},
    {"WeaponScreenController"},
});

}  // namespace
}  // namespace Zendrik::Game
