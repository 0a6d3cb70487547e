// The three states of a base, and the workshop. Their hooks are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// What every base has comes first.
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

const StateInstaller<FixingBuilderInstaller, FixingBuilderState> fixingBuilderInstaller(InAnyBase({
    {"BuildingGroupQueue"},
    {"BuildingCardsHandler"},
    {"FixingBuilderController"},
    {"BuilderAnimationsController"},
    {"BuilderIdleTriggerController"},
}));

const StateInstaller<CompletedBuilderInstaller, CompletedBuilderState> completedBuilderInstaller(InAnyBase({
    {"BuilderIdleTriggerController"},
}));

const StateInstaller<EquipInstaller, EquipState> equipInstaller({
    {"EquipAnimationsController"},
    {"WeaponScreenController"},
});

}  // namespace
}  // namespace Zendrik::Game
