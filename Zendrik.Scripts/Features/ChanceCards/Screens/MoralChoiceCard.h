#pragma once

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

// The card that asks. No takes the little that its button promises; yes is a gamble, whose outcome a second card shows.
namespace Zendrik::Game {

class MoralChoiceViewModel : public ChanceCardViewModel {
 public:
  MoralChoiceViewModel(const ChanceCardServices& game, Shared::ChoiceChanceCardData& card,
                       const MoralChoiceCardViewData& look);

  ChanceCard3DViewModel FirstCard, SecondCard;
  Property<ChanceCardPrize> Prize;  // from ShowOutcome on
  // The answer has been paid.
  Trigger ChoiceSelectedTrigger, CloseRequestTrigger;

  Awaiter<> Warm() override;
  // 0 where it is more than one counter's.
  std::int64_t GetNoChoiceCompensation() const;
  void YesChoice();
  void NoChoice();
  bool IsOutcomeGood() const { return _selectedChoice == SelectedChoice::Positive; }
  // Fills the second card.
  Awaiter<> ShowOutcome();

 private:
  enum class SelectedChoice { Positive, FailedCardCombat, FailedCardMinusCounters };
  static constexpr std::size_t No = 0, Yes = 1;

  // Null where the rules refuse it.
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
