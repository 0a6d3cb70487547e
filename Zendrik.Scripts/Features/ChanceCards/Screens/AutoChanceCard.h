#pragma once

#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

// The card that simply happens. It is paid as it comes, and goes at a touch or when its time is up.
namespace Zendrik::Game {

class AutoChanceCardViewModel : public ChanceCardViewModel {
 public:
  AutoChanceCardViewModel(const ChanceCardServices& game, Shared::ChanceCardData& card,
                          const AutoChanceCardViewData& look)
      : ChanceCardViewModel(game, card, look), Card(game.User, game.Bets) {}

  ChanceCard3DViewModel Card;
  ChanceCardPrize RewardData;  // only energy and supply are shown

  Awaiter<> Warm() override;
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
  void Close();

  bool _isClosing = false;
};

}  // namespace Zendrik::Game
