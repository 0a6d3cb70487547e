#include "Zendrik.Scripts/Features/Board/Fights/LandingCombatSettings.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<LandingCombatSettings> classes;
}  // namespace
}  // namespace Zendrik::Game
