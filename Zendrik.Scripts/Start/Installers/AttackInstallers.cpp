// Another player's base. The board's scope leads in and out.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

const StateInstaller<RaidInstaller, RaidState> raidInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"RaidCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<RaidState>"},
    {"AttackScopeLoader<RaidInstaller>"},
});

const StateInstaller<HeistInstaller, HeistState> heistInstaller({
    {"PathAreaViewDescriptionProvider"},
    {"HeistCharacterAnimationEventsProvider"},
    {"PlayerAudioStepsController<HeistState>"},
    {"AttackScopeLoader<HeistInstaller>"},
});

}  // namespace
}  // namespace Zendrik::Game
