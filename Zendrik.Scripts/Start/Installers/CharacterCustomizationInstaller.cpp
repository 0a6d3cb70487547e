// The state of the game in which a new player creates their character. It has no services of its own: the screen for
// this is among the services of SessionInstaller.cpp.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

const StateInstaller<CharacterCustomizationInstaller, CharacterCustomizationState> characterCustomizationInstaller(
    BaseInstaller::Table{});

}  // namespace
}  // namespace Zendrik::Game
