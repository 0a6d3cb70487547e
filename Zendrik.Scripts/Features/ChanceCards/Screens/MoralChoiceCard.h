#pragma once

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

// A chance card that asks a question, such as whether to search an abandoned car. A player who says no gets a small
// prize, which the button shows. A player who says yes takes a risk, and a second card shows what has happened.
namespace Zendrik::Game {

class MoralChoiceViewModel : public ChanceCardViewModel {
 public:
  MoralChoiceViewModel(const ChanceCardServices& game, Shared::ChoiceChanceCardData& card,
                       const MoralChoiceCardViewData& look);

  ChanceCard3DViewModel FirstCard, SecondCard;
  Property<ChanceCardPrize> Prize;  // empty until ShowOutcome
  // ChoiceSelectedTrigger is called after a yes, and CloseRequestTrigger after a no.
  Trigger ChoiceSelectedTrigger, CloseRequestTrigger;

  Awaiter<> Warm() override;
  // The amount of the first counter in the prize for answering no, or 0 if it has none.
  std::int64_t GetNoChoiceCompensation() const;
  void YesChoice();
  void NoChoice();
  bool IsOutcomeGood() const { return _selectedChoice == SelectedChoice::Positive; }
  Awaiter<> ShowOutcome();

 private:
  enum class SelectedChoice { Positive, FailedCardCombat, FailedCardMinusCounters };
  static constexpr std::size_t No = 0, Yes = 1;  // the indexes of the answers in the card's options

  Shared::SharedAwardResult Answer(std::size_t option) const;
  static SelectedChoice Classify(const Shared::IAwardResult& award);
  const ChanceCardViewData& OutcomeTexts() const;

  const std::vector<Shared::ChoiceChanceCardOption>& _options;
  const MoralChoiceCardViewData& _look;
  SelectedChoice _selectedChoice = SelectedChoice::Positive;
  Shared::SharedAwardResult _outcome;
};

struct MoralChoiceCardViewComponent : ChanceCardViewComponent {
  Ref<Engine::Button> YesButton, NoButton;
  Ref<Engine::Text> NoButtonCounterText;

  using Self = MoralChoiceCardViewComponent;
  static constexpr MembersAfter<ChanceCardViewComponent, &Self::YesButton, &Self::NoButton, &Self::NoButtonCounterText>
      DeclareFields{};
};

class MoralChoiceView : public ChanceCardView<MoralChoiceViewModel, MoralChoiceCardViewComponent> {
 public:
  static constexpr const char* SHOW_3D_ANIMATION = "Chance3dAutomaticShow";
  static constexpr const char* SHOW_UI_ANIMATION = "ChanceUIMoralChoiceShow";
  static constexpr const char* SELECTED_ANIMATION_3D_NAME = "Chance3dMoralChoiceReward";
  static constexpr const char* SELECTED_ANIMATION_UI_NAME = "ChanceUIMoralChoiceReward";
  static constexpr const char* HIDE_3D_ANIMATION = "Chance3dAutomaticHide";
  static constexpr const char* HIDE_UI_ANIMATION = "ChanceUIAutomaticHide";

  using ChanceCardView::ChanceCardView;

 private:
  void BindViewModel() override;
  void Activate() override;
  Awaiter<> Reveal();
  Awaiter<> Close();

  bool _isClosing = false;
};

}  // namespace Zendrik::Game
