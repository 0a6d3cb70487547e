// The arena. Its scope lies below the board's, whose scenarios lead in and out.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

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
