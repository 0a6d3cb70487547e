// The state in which a new player makes their survivor. It has no services of its own, because those of the session
// also include the screen for this.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

const StateInstaller<CharacterCustomizationInstaller, CharacterCustomizationState> characterCustomizationInstaller(
    BaseInstaller::Table{});

}  // namespace
}  // namespace Zendrik::Game
