/*
 * Registers the two view descriptions with the engine by defining a constant.
 */
#include "Zendrik.Scripts/Features/Friends/ProfileViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<StatViewDescription, TimelineItemViewDescription> classes;

}  // namespace
}  // namespace Zendrik::Game
