/*
 * Registers three kinds of view description with the engine through a static object.
 */
#include "Zendrik.Scripts/Features/Rewards/RewardViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<WeekViewDescription, GiftRewardViewDescription, ActionViewDescription> classes;

}  // namespace
}  // namespace Zendrik::Game
