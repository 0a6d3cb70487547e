// The services that exist while the player raids another player's base, or robs it in a heist.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the player raids another player's base, by the names of their classes.
const StateInstaller<RaidInstaller, RaidState> raidInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"RaidCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<RaidState>"},
    {"AttackScopeLoader<RaidInstaller>"},
});

// The services that exist while the player robs another player in a heist, by the names of their classes.
const StateInstaller<HeistInstaller, HeistState> heistInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"HeistCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<HeistState>"},
    {"AttackScopeLoader<HeistInstaller>"},
});

}  // namespace
}  // namespace Zendrik::Game
