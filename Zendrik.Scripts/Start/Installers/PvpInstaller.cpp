// The services of a meeting with another survivor. They can also use the services of the board.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The game creates an object of each of these classes while the player meets another survivor.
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
