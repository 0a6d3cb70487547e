#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"

namespace Zendrik::Game {
namespace {

const Services<RewardItemCounterViewModel, RewardItemCounterEnergyViewModel> services;

}  // namespace

Awaiter<> SetUpCardPackTooltip(Ref<TooltipInstancer> tooltip, Ref<Engine::Sprite> icon, std::string cardsAmount) {
  const auto data = [&] { return tooltip && icon ? tooltip->GetActiveData<CardPackTooltipData>() : nullptr; };
  if (!data()) co_return;
  data()->Sprite = icon;
  data()->CardsAmount = cardsAmount;
  data()->IgnoreActiveStatusRequirement = true;

  const auto& ids = UniversalRewardsHelper::CollectionPackCards;
  const auto looks = co_await ViewDescriptionManager::GetViewDescriptions<CollectionItemsPackViewDescription>(
      {std::begin(ids), std::end(ids)});
  for (const auto& [id, look] : looks) {
    if (!data() || !look || !look->Icons.HasIcon(icon->Name())) continue;
    data()->Rarity = static_cast<int>(look->Rarity);
    data()->CounterText = look->CounterDescriptionLocalize;
    data()->RarityText = look->RarityDescriptionLocalize;
    break;
  }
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
