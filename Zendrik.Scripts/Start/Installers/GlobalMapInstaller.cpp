// The services of the map. When the player opens it, they are activated in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the map is open: the game creates an object of each class that is named here.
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
