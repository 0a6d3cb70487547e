#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

// Simple items for lists of rewards: an icon with an amount. Offers use them to show what the player would get.
namespace Zendrik::Game {

// Some kinds of items use only some of these members.
struct RewardItemCounterModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Amount, CardsAmount, EventName;
  SpriteReactivePropertyAsset Icon;
  Int32ReactivePropertyAsset Rarity;                           // -1 if the item has no rarity
  Int32ReactivePropertyAsset ColorState;                       // the colour of the texts: 0 is dark, 1 is white
  Int32ReactivePropertyAsset IsVisibleCardsAmount;             // 0 or 1
  ReferenceProperty<Game::TooltipInstancer> TooltipInstancer;  // tells what is in a pack
  VoidCommandAsset ToNextDisappear;  // raised by the clip "Hide" when the next item can begin to disappear

  using Self = RewardItemCounterModel;
  static constexpr Members<&Self::IsActive, &Self::Amount, &Self::CardsAmount, &Self::EventName, &Self::Icon,
                           &Self::Rarity, &Self::ColorState, &Self::IsVisibleCardsAmount, &Self::TooltipInstancer,
                           &Self::ToNextDisappear>
      DeclareFields{};
};

// `icon` is the picture of a pack of cards. Does nothing if there is no icon, or no tooltip for packs.
Awaiter<> SetUpCardPackTooltip(Ref<TooltipInstancer> tooltip, Ref<Engine::Sprite> icon, std::string cardsAmount);

// Shows one of the rewards that an offer contains.
class RewardItemCounterViewModel : public MultipleViewModel<RewardItemCounterModel> {
 public:
  using MultipleViewModel::MultipleViewModel;

  // `cardsAmount` is the number of cards in a pack; leave it empty for other rewards. For a pack, also pass its large
  // icon. Otherwise, the item has no tooltip.
  void Setup(Ref<Engine::Sprite> icon, std::string count, std::string cardsAmount, int colorState,
             Ref<Engine::Sprite> largeIcon = nullptr);
  void Show(Completion completion = {}) override;

 private:
  Ref<Engine::Sprite> _largeIcon;
};

}  // namespace Zendrik::Game
