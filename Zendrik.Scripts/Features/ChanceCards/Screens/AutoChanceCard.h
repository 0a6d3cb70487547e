#pragma once

#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

// The card that simply happens. It is paid as it comes, and goes at a touch or when its time is up.
namespace Zendrik::Game {

class AutoChanceCardViewModel : public ChanceCardViewModel {
 public:
  AutoChanceCardViewModel(const ChanceCardServices& game, Shared::ChanceCardData& card,
                          const AutoChanceCardViewData& look)
      : ChanceCardViewModel(game, card), Card(game.User, game.Bets), _look(look) {}

  ChanceCard3DViewModel Card;
  ChanceCardPrize RewardData;  // only energy and supply are shown

  Awaiter<> Warm() override;

 private:
  const AutoChanceCardViewData& _look;
};

struct AutoChanceCardViewComponent : ChanceCardViewComponent {
  ChanceCardAnimationClipGroup ShowAnimationGroup, HideAnimationGroup;

  using Self = AutoChanceCardViewComponent;
  static constexpr MembersAfter<ChanceCardViewComponent, &Self::ShowAnimationGroup, &Self::HideAnimationGroup>
      DeclareFields{};
};

class AutoChanceCardView : public ChanceCardView<AutoChanceCardViewModel, AutoChanceCardViewComponent> {
 public:
  using ChanceCardView::ChanceCardView;

 private:
  void BindViewModel() override;
  void Activate() override;
};

}  // namespace Zendrik::Game
