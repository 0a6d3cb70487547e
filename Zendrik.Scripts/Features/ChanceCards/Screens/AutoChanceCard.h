#pragma once

#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

// A chance card on which the player has nothing to decide. They get the card's award before the card is shown. The card
// closes when the player touches the screen, or by itself after some time.
namespace Zendrik::Game {

class AutoChanceCardViewModel : public ChanceCardViewModel {
 public:
  AutoChanceCardViewModel(const ChanceCardServices& game, Shared::ChanceCardData& card,
                          const AutoChanceCardViewData& look)
      : ChanceCardViewModel(game, card), Card(game.User, game.Bets), _look(look) {}

  ChanceCard3DViewModel Card;
  ChanceCardPrize RewardData;  // stays empty if the award is neither energy nor supplies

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
