// The services of a meeting with another survivor. They can also use the services of the board.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the player meets an opponent, who greets or attacks them: the game creates an object of
// each class that is named here.
const StateInstaller<PvpInstaller, PvpState> pvpInstaller({
    {"PvpCombatController"},
    {"PvpCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<PvpState>"},
    {"PvpScopeLoader"},
    {"PvpAnimationsController"},
    {"PvpAudioController"},
    {"PvpEnvironmentController"},
});

}  // namespace
}  // namespace Zendrik::Game
