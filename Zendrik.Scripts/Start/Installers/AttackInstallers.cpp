// The services of raids and heists.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The game creates an object of each of these classes while the player raids another player's base.
const StateInstaller<RaidInstaller, RaidState> raidInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"RaidCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<RaidState>"},
    {"AttackScopeLoader<RaidInstaller>"},
});

// The game creates an object of each of these classes while the player robs another player in a heist.
const StateInstaller<HeistInstaller, HeistState> heistInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"HeistCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<HeistState>"},
    {"AttackScopeLoader<HeistInstaller>"},
});

}  // namespace
}  // namespace Zendrik::Game
