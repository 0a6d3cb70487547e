#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Features/Rewards/PackTooltips.h"

namespace Zendrik::Game {
namespace {

const Services<RewardItemCounterViewModel> services;

}  // namespace

Awaiter<> SetUpCardPackTooltip(Ref<TooltipInstancer> tooltip, Ref<Engine::Sprite> icon, std::string cardsAmount) {
  auto* const data = tooltip && icon ? tooltip->GetActiveData<CardPackTooltipData>() : nullptr;
  if (!data) co_return;
  data->Sprite = icon;
  data->CardsAmount = cardsAmount;
  data->IgnoreActiveStatusRequirement = true;
  const CardPackLook look = co_await FindCardPackLook(icon, cardsAmount);
  if (tooltip) static_cast<CardPackLook&>(*data) = look;
}

void RewardItemCounterViewModel::Show(Completion completion) {
  MultipleViewModel::Show([this, completion] {
    if (completion) completion();
    StartTask(SetUpCardPackTooltip(Model().TooltipInstancer, _largeIcon, Model().CardsAmount));
  });
}

void RewardItemCounterViewModel::Setup(Ref<Engine::Sprite> icon, std::string count, std::string cardsAmount,
                                       int colorState, Ref<Engine::Sprite> largeIcon) {
  _largeIcon = largeIcon;
  Model().Icon.SetValue(icon);
  Model().Amount.SetValue(std::move(count));
  Model().ColorState.SetValue(colorState);
  Model().IsVisibleCardsAmount.SetValue(cardsAmount.find_first_not_of(" \t\r\n") != std::string::npos);
  Model().CardsAmount.SetValue(std::move(cardsAmount));
}

}  // namespace Zendrik::Game
