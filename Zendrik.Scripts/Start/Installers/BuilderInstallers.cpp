// The three states of a base, and the workshop. Their hooks are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// What every base has comes first, but for the cut scenes of its story: they are loaded, and a base stands without
// them.
BaseInstaller::Table InAnyBase(const BaseInstaller::Table& own) {
  BaseInstaller::Table table{
      {"BuilderFinishModel"},         {"CheckBuilderCameraInputController"},
      {"BuilderWelcomeUiController"}, {"NpcBubbleGiftController"},
      {"NpcBubbleTextController"},    {"NpcActionsController"},
      {"BuilderLightDataController"}, {"LeaveBuilderController"},
      {"BuilderProgressController"},
  };
  table.insert(table.end(), own.begin(), own.end());
  table.push_back({"BuilderStartCutscenesController"});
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
    {"BuilderAnimationsController"},
    {"BuilderIdleTriggerController"},
}));

const StateInstaller<EquipInstaller, EquipState> equipInstaller({
    {"EquipAnimationsController"},
    {"WeaponScreenController"},
});

}  // namespace
}  // namespace Zendrik::Game
