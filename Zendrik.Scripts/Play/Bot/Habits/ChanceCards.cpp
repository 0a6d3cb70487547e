#include <fmt/format.h>

#include "Engine/Log/Log.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Checks that the player gets the prize of each card once, and that no question of a card is lost by a restart.
class ChanceCardHabit : public Habit {
  using Habit::Habit;

  // The bot counts how cards end, for example by "CardYes" or "CardLost". Prefers chooses the end that it hasn't seen
  // yet, or else decides by chance.
  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("ChanceDialog")) return false;
    // A card with "TapToClose" closes by itself after a while. The bot mostly waits for that.
    if (sight.Find("TapToClose")) return OneIn(5) && Press(sight, "TapToClose");
    if (sight.Find("YesButton")) {
      const bool saysYes = Prefers("CardYes", /*other=*/"CardNo");
      return Press(sight, saysYes ? "YesButton" : "NoButton");
    }

    // On the other cards, the player picks one of four pictures again and again, until they stop or lose everything.
    // "Won" shows what they have won so far.
    const bool canStop = sight.Find("LeaveButton") && sight.Find("Won");
    const bool stops = canStop && Prefers("CardStopped", /*other=*/"CardLost");
    if (stops) return Press(sight, "LeaveButton");
    return Press(sight, fmt::format("ChanceDialog/Card{}", RandomBelow(4)));
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("ChanceDialog") ? Moment{"RestartOnCard", 50} : Moment{};
  }

  // Checks that the player gets the prize of each chance card before the next roll, and counts the outcomes, such as
  // "CardYes" if the player has said yes. A closed card no longer tells its outcome, so it is noted while the card is
  // open.
  void AfterGameAction(std::string_view id) override {
    // A card opens when the character steps on its tile.
    const bool hasOpenedCard = id == "make_step" && User().TryGetActiveChance();
    if (hasOpenedCard) ++_unpaid;  // the player hasn't got its prize yet

    // Later, another action gives the player the prize, and closes the card.
    if (GivesPrize(id)) {
      --_unpaid;
      CountEvent(_outcomeOfCard);
    }

    if (id == "dice_roll" && _unpaid != 0) Engine::Log::Error(fmt::format("{} cards are unpaid at a roll", _unpaid));
    NoteOutcomeOfCard();  // if a card is still open; the next action may close it
  }

  void NoteOutcomeOfCard() {
    const Shared::ChanceCardData* const openCard = User().TryGetActiveChance();
    if (openCard) _outcomeOfCard = OutcomeOf(*openCard);
  }

  bool GivesPrize(std::string_view id) const {
    for (const Shared::ChanceCardDescription& card : User().Metadata().ChanceCards) {
      if (id == card.GrabAction) return true;
    }
    return false;
  }

  void BeforeRestart() override { _question = Question(); }
  void AfterLaunch() override {
    CheckQuestion();
    _unpaid = User().TryGetActiveChance() ? 1 : 0;  // the player hasn't got the prize of an open card yet
    NoteOutcomeOfCard();
  }

  void CheckQuestion() const {
    const bool wasAsked = !_question.empty();  // BeforeRestart has stored the id of the card here
    if (wasAsked && Question() != _question) {
      throw Framework::Error(fmt::format("a restart has lost \"{}\"", _question));
    }
  }

  // Returns how the card would end if the player took its prize now, such as "CardYes".
  static std::string_view OutcomeOf(const Shared::ChanceCardData& card) {
    // A card with a question has the answer "no" until the player has given one.
    const auto* const choice = dynamic_cast<const Shared::ChoiceChanceCardData*>(&card);
    if (choice) return choice->SelectedOption.Value() == 1 ? "CardYes" : "CardNo";

    // On some cards, the player picks one picture after the other, until they stop or lose everything. When they have
    // lost, the number of picks is 0 again.
    const auto* const cumulative = dynamic_cast<const Shared::CumulativeChoiceChanceCardData*>(&card);
    if (cumulative) return cumulative->GetChoicesMadeAmount() > 0 ? "CardStopped" : "CardLost";
    return "AutomaticCard";
  }

  std::string Question() const {
    const Shared::ChanceCardData* const card = User().TryGetActiveChance();
    const bool asksSomething = card && OutcomeOf(*card) != "AutomaticCard";
    return asksSomething ? std::string(card->Description.Id()) : "";
  }

  int _unpaid = 0;                                    // cards whose prizes the player hasn't got yet
  std::string_view _outcomeOfCard = "AutomaticCard";  // of the card that was opened last: see AfterGameAction
  std::string _question;                              // the id of the card that asked something before the last restart
};

const Learned<ChanceCardHabit> chanceCardHabit({.Expects = {"AutomaticCard", "CardYes", "CardNo", "CardStopped",
                                                            "CardLost", "WildTappingOnCard", "RestartOnCard"}});

}  // namespace
}  // namespace Zendrik::Game
