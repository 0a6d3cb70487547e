// The services that exist while the player raids another player's base, or robs it in a heist.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the player raids another player's base: the game creates an object of each class that
// is named here.
const StateInstaller<RaidInstaller, RaidState> raidInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"RaidCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<RaidState>"},
    {"AttackScopeLoader<RaidInstaller>"},
});

// The services that exist while the player robs another player in a heist: the game creates an object of each class
// that is named here.
const StateInstaller<HeistInstaller, HeistState> heistInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"HeistCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<HeistState>"},
    {"AttackScopeLoader<HeistInstaller>"},
});

}  // namespace
}  // namespace Zendrik::Game
