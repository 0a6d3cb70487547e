/*
 * Registers three classes that describe views with the engine when the program starts.
 */
#include "Zendrik.Scripts/Social/ProfileViewDescriptions.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<StatViewDescription, AvatarViewDescription, TimelineItemViewDescription> classes;

}  // namespace
}  // namespace Zendrik::Game
