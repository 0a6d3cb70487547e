#include <fmt/format.h>

#include "Engine/Log/Log.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Every card is paid once, and one that asks something is open again after a restart.
class ChanceCardHabit : public Habit {
  using Habit::Habit;

  bool Answer(const Sight& sight) override {
    if (!sight.Find("ChanceDialog")) return false;
    // Left alone, it closes by itself.
    if (sight.Find("TapToClose")) return OneIn(5) && Press(sight, "TapToClose");
    if (sight.Find("YesButton")) return Press(sight, Prefers("CardYes", "CardNo") ? "YesButton" : "NoButton");
    if (sight.Find("LeaveButton") && sight.Find("Won") && Prefers("CardStopped", "CardLost")) {
      return Press(sight, "LeaveButton");
    }
    return Press(sight, fmt::format("ChanceDialog/Card{}", Below(4)));
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("ChanceDialog") ? Moment{"RestartOnCard", 50} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id == "dice_roll" && _unpaid != 0) Engine::Log::Error(fmt::format("{} cards are unpaid at a roll", _unpaid));
    for (const Shared::ChanceCardDescription& card : User().Metadata().ChanceCards) {
      if (id != card.GrabAction) continue;
      --_unpaid;
      Met().Add(_end);
      break;
    }
    if (const Shared::ChanceCardData* const open = User().TryGetActiveChance()) {
      if (id == "make_step") ++_unpaid;
      _end = EndOf(*open);
    }
  }

  void BeforeRestart() override { _question = Question(); }
  void AfterLaunch() override {
    if (!_question.empty() && Question() != _question) {
      throw Framework::Error(fmt::format("a restart has lost \"{}\"", _question));
    }
    const Shared::ChanceCardData* const card = User().TryGetActiveChance();
    _unpaid = card ? 1 : 0;
    if (card) _end = EndOf(*card);
  }

  // How the card would end if it were paid now. "No" is the answer until another is given.
  static std::string_view EndOf(const Shared::ChanceCardData& card) {
    if (const auto* choice = dynamic_cast<const Shared::ChoiceChanceCardData*>(&card)) {
      return choice->SelectedOption.Value() == 1 ? "CardYes" : "CardNo";
    }
    if (const auto* cumulative = dynamic_cast<const Shared::CumulativeChoiceChanceCardData*>(&card)) {
      return cumulative->GetChoicesMadeAmount() > 0 ? "CardStopped" : "CardLost";
    }
    return "AutomaticCard";
  }

  // One that asks nothing is paid as soon as it comes up.
  std::string Question() const {
    const Shared::ChanceCardData* const card = User().TryGetActiveChance();
    return card && EndOf(*card) != "AutomaticCard" ? std::string(card->Description.Id()) : "";
  }

  int _unpaid = 0;
  std::string_view _end = "AutomaticCard";
  std::string _question;
};

const Learned<ChanceCardHabit> chanceCardHabit({.Expects = {"AutomaticCard", "CardYes", "CardNo", "CardStopped",
                                                            "CardLost", "WildTappingOnCard", "RestartOnCard"}});

}  // namespace
}  // namespace Zendrik::Game
