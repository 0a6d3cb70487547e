#include "Zendrik.Scripts/Features/Rewards/RewardViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CounterViewDescription, WeekViewDescription, GiftRewardViewDescription, ActionViewDescription>
    classes;

}  // namespace
}  // namespace Zendrik::Game
