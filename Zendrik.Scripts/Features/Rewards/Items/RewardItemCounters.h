#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

// The plain items in which offers show what they will give.
namespace Zendrik::Game {

struct RewardItemCounterModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Amount, CardsAmount, EventName;
  SpriteReactivePropertyAsset Icon;
  Int32ReactivePropertyAsset Rarity;                           // -1 for none
  Int32ReactivePropertyAsset ColorState;                       // of the texts: 0 black, 1 white
  Int32ReactivePropertyAsset IsVisibleCardsAmount;             // 0 or 1
  ReferenceProperty<Game::TooltipInstancer> TooltipInstancer;  // of a pack
  VoidCommandAsset ToNextDisappear;  // raised by the hide clip when the next item may begin to go

  using Self = RewardItemCounterModel;
  static constexpr Members<&Self::IsActive, &Self::Amount, &Self::CardsAmount, &Self::EventName, &Self::Icon,
                           &Self::Rarity, &Self::ColorState, &Self::IsVisibleCardsAmount, &Self::TooltipInstancer,
                           &Self::ToNextDisappear>
      DeclareFields{};
};

// Lets the item's tooltip tell of the pack that has this icon. Does nothing without a tooltip for packs.
Awaiter<> SetUpCardPackTooltip(Ref<TooltipInstancer> tooltip, Ref<Engine::Sprite> icon, std::string cardsAmount);

class RewardItemCounterViewModel : public MultipleViewModel<RewardItemCounterModel> {
 public:
  using MultipleViewModel::MultipleViewModel;

  // A blank amount of cards is not shown. Only with a large icon is there a tooltip.
  void Setup(Ref<Engine::Sprite> icon, std::string count, std::string cardsAmount, int colorState,
             Ref<Engine::Sprite> largeIcon = nullptr);
  void Show(Completion completion = {}) override;

 private:
  Ref<Engine::Sprite> _largeIcon;
};

}  // namespace Zendrik::Game
