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

// Rolls the dice. It also changes the bet, speeds up what happens after a roll, uses auto roll, and waits for new
// energy.
class RollHabit : public Habit {
  using Habit::Habit;

  static constexpr double LongPressSeconds = 0.6;

  // Is called when nothing happens on the board. Rolls the dice, or changes the bet.
  bool Enter(const Sight& sight) override {
    const Engine::Object* const button = sight.Find("DiceButton");
    const bool hasEnergy = Game().Get<IDiceRollProvider>().IsCanMakeRoll();
    if (!hasEnergy) return LetEnergyRecover(button);
    if (OnlyRolls()) return Press(button);

    // A high bet uses up the energy sooner. As long as that hasn't happened, the bot raises the bet more often.
    const bool wantsToRunOut = HowOften("OutOfEnergy") == 0 && Counter("rate") < 10;
    const bool changesBet = OneIn(8) || (wantsToRunOut && OneIn(2));
    if (changesBet && Press(sight, "BetButton")) return true;

    // A long press starts auto roll.
    return Press(button, IsNewOrOneIn("AutoRoll", 12) ? LongPressSeconds : 0);
  }

  // Is called when the player has too little energy for a roll. Lets some time pass, in which they get new energy. If
  // that isn't enough yet, this function is called again in a later turn.
  bool LetEnergyRecover(const Engine::Object* button) {
    // First try to roll without energy. The game must refuse it, and the button must then work again.
    Press(button, OneIn(2) ? LongPressSeconds : 0);
    Wait(0.5);

    // Let up to three hours pass at once while the game stays open, as on a phone that is asleep.
    Game().WaitForServer();
    Game().Play.Pass(std::chrono::minutes(10 + Below(180)));
    CountEvent("OutOfEnergy");
    return true;
  }

  // During a roll, now and then ends auto roll or speeds up what is shown.
  bool Answer(const Sight& sight) override {
    if (!sight.Find("DiceButton")) return false;

    // A press ends auto roll.
    if (Game().Get<ClientData>().IsAutoDiceRoll.Value()) {
      const bool endsAutoRoll = HasPlayedEnough() || OnlyRolls() || (!MustNotInterrupt() && OneIn(40));
      return endsAutoRoll && Press(sight.Find("DiceButton"));
    }

    // During a roll, the title of the dice button is FASTER, and a press speeds up the roll.
    const bool canSpeedUp = !MustNotInterrupt() && sight.Find("DiceButton/Title=FASTER");
    if (!canSpeedUp || !IsNewOrOneIn("Skip", 15)) return false;
    if (!Press(sight.Find("DiceButton"))) return false;

    // The roll may have ended before the press. Only count it if the game has really become faster.
    const DiceRollButton* const button = Game().Get<DiceRollUIPresenter>().DiceRollButton();
    if (button->State() == RollButtonState::SpeedUp) CountEvent("Skip");
    return true;
  }

  void OnAction(std::string_view id) override {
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
