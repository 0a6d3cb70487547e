// The first customization. Its screen belongs to the session, so the state has no services of its own.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

const StateInstaller<CharacterCustomizationInstaller, CharacterCustomizationState> characterCustomizationInstaller(
    BaseInstaller::Table{});

}  // namespace
}  // namespace Zendrik::Game
