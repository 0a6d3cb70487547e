#include "Engine/Log/Log.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

class RollHabit : public Habit {
  using Habit::Habit;

  static constexpr double LongPressSeconds = 0.6;

  // Called when nothing happens on the board.
  bool ActOnBoard(const BotSight& sight) override {
    const Engine::Object* const diceButton = sight.Find("DiceButton");
    const bool hasEnergy = Game().Get<IDiceRollProvider>().IsCanMakeRoll();
    if (!hasEnergy) return TryRollWithoutEnergy(diceButton);
    if (IsInHurry()) return Press(diceButton);

    // The bot wants to run out of energy once, to see what happens then. A high bet, the counter "rate", uses up the
    // energy sooner.
    const bool wantsToRunOut = HowOften("OutOfEnergy") == 0 && Counter("rate") < 10;
    const bool changesBet = OneIn(8) || (wantsToRunOut && OneIn(2));
    if (changesBet && Press(sight, "BetButton")) return true;

    const bool startsAutoRoll = WantsToTry("AutoRoll", /*oneIn=*/12);
    return Press(diceButton, startsAutoRoll ? LongPressSeconds : 0);  // a long press starts auto roll
  }

  // The game must refuse this roll. Otherwise, the server would, and the client's error would end the bot's run.
  bool TryRollWithoutEnergy(const Engine::Object* diceButton) {
    const bool triesAutoRoll = OneIn(2);
    Press(diceButton, triesAutoRoll ? LongPressSeconds : 0);  // a long press starts auto roll
    Wait(0.5);

    // Let time pass, so that the player gets new energy. The game stays open, as on a phone that is asleep.
    Game().WaitForServer();
    const std::chrono::minutes time(10 + RandomBelow(180));
    Game().Play.Pass(time);
    CountEvent("OutOfEnergy");
    return true;
  }

  // ActOnBoard begins the rolls. During a roll, the same button ends auto roll, or speeds up a single roll.
  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("DiceButton")) return false;

    const bool isAutoRoll = Game().Get<ClientData>().IsAutoDiceRoll.Value();
    if (isAutoRoll) {
      const bool endsAutoRoll = WantsToLeave() || (MayDisturbGame() && OneIn(40));
      return endsAutoRoll && Press(sight.Find("DiceButton"));
    }

    // The bot counts under the name "Skip" how often it has sped up a roll.
    const bool canSpeedUp = sight.Find("DiceButton/Title=FASTER");
    const bool speedsUp = MayDisturbGame() && canSpeedUp && WantsToTry("Skip", /*oneIn=*/15);
    if (!speedsUp || !Press(sight.Find("DiceButton"))) return false;

    // The press has sped up the rest of the roll, which is the state SpeedUp, unless the roll had already ended.
    const DiceRollButton* const button = Game().Get<DiceRollUIPresenter>().DiceRollButton();
    if (button->State() == RollButtonState::SpeedUp) CountEvent("Skip");
    return true;
  }

  void AfterGameAction(std::string_view id) override {
    if (id != "dice_roll") return;
    CountEvent("Roll");
    if (Counter("roll_rate") > 1) CountEvent("RaisedBet");
    if (Game().Get<ClientData>().IsAutoDiceRoll.Value()) CountEvent("AutoRoll");
  }

  // Each roll changes the seed of the dice. So if the seed is the same after a restart, no roll was lost or made twice.
  void BeforeRestart() override { _dice = User().GetRandom("dice_roll").Seed(); }
  void AfterLaunch() override {
    if (_dice && _dice != User().GetRandom("dice_roll").Seed()) {
      throw Framework::Error("a restart has lost or repeated a roll");
    }
  }

  std::optional<std::int64_t> _dice;
};

const Learned<RollHabit> rollHabit({.Expects = {"Roll", "RaisedBet", "AutoRoll", "Skip"}, .Rank = 1000});

}  // namespace
}  // namespace Zendrik::Game
