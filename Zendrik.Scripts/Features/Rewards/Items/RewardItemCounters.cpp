#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Features/Rewards/PackTooltips.h"

namespace Zendrik::Game {
namespace {

const Services<RewardItemCounterViewModel> services;

}  // namespace

Awaiter<> SetUpCardPackTooltip(Ref<TooltipInstancer> tooltip, Ref<Engine::Sprite> icon, std::string cardsAmount) {
  if (!tooltip || !icon) co_return;
  auto* const data = tooltip->GetActiveData<CardPackTooltipData>();
  if (!data) co_return;  // the item has a tooltip of another kind

  // The icon and the number of cards are all that an item knows about its pack. FindCardPackLook finds the pack with
  // this icon, and loads its name and rarity.
  data->Sprite = icon;
  data->CardsAmount = cardsAmount;
  data->IgnoreActiveStatusRequirement = true;  // a tap opens the tooltip at any time
  const CardPackLook look = co_await FindCardPackLook(icon, cardsAmount);
  if (!tooltip) co_return;  // the item has been removed meanwhile, and `data` with it

  // The tooltip's data consists of a CardPackLook and some settings. Replace only the look.
  static_cast<CardPackLook&>(*data) = look;
}

void RewardItemCounterViewModel::Show(Completion completion) {
  MultipleViewModel::Show([this, completion] {
    if (completion) completion();
    StartTask(SetUpCardPackTooltip(Model().TooltipInstancer, _largeIcon, Model().CardsAmount));
  });
}

void RewardItemCounterViewModel::Setup(Ref<Engine::Sprite> icon, std::string count, std::string cardsAmount,
                                       int colorState, Ref<Engine::Sprite> largeIcon) {
  _largeIcon = largeIcon;  // only packs have one, for their tooltip
  Model().Icon.SetValue(icon);
  Model().Amount.SetValue(std::move(count));
  Model().ColorState.SetValue(colorState);

  // Only packs have a number of cards.
  const bool isBlank = cardsAmount.find_first_not_of(" \t\r\n") == std::string::npos;
  Model().IsVisibleCardsAmount.SetValue(!isBlank);
  Model().CardsAmount.SetValue(std::move(cardsAmount));
}

}  // namespace Zendrik::Game
