#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

#include "Engine/Rendering/Sprite.h"

namespace Zendrik::Game {
namespace {

const Services<RewardItemCounterViewModel, RewardItemCounterEnergyViewModel> services;

}  // namespace

void RewardItemCounterViewModel::Setup(Ref<Engine::Sprite> icon, std::string count, std::string cardsAmount,
                                       int colorState) {
  Model().Icon.SetValue(icon);
  Model().Amount.SetValue(std::move(count));
  Model().ColorState.SetValue(colorState);
  Model().IsVisibleCardsAmount.SetValue(cardsAmount.find_first_not_of(" \t\r\n") != std::string::npos);
  Model().CardsAmount.SetValue(std::move(cardsAmount));
}

}  // namespace Zendrik::Game
