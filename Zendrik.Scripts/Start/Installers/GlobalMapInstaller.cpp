// The services of the map. When the player opens it, they are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The game creates an object of each of these classes while the map is open.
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
