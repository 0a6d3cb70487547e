// The services of the map. When the player opens it, they are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the map is open, by the names of their classes.
const StateInstaller<GlobalMapInstaller, GlobalMapState> globalMapInstaller({
    {"AutoRewardPopUpNViewModelLifeCycleController"},
    {"AFKViewModelController"},
    {"GlobalMapLandingPinsController"},
    {"PhysicRaycasterLockController"},
    {"GlobalMapCutsceneController"},
    {"GlobalMapBuildersPinsController"},
    {"GlobalMapViewController"},
    {"GlobalMapIdleTriggerController"},
});

}  // namespace
}  // namespace Zendrik::Game
