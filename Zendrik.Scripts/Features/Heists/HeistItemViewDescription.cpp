/*
 * Makes HeistItemViewDescription known to the engine during static initialization.
 */
#include "Zendrik.Scripts/Features/Heists/HeistItemViewDescription.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<HeistItemViewDescription> classes;

}  // namespace
}  // namespace Zendrik::Game
