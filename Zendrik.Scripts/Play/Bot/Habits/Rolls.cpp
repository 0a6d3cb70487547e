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

// Changes the bet, skips, holds the button for auto roll, and comes back when there is energy again.
class RollHabit : public Habit {
  using Habit::Habit;

  static constexpr double LongPressSeconds = 0.6;

  bool Enter(const Sight& sight) override {
    const Engine::Object* const button = sight.Find("DiceButton");
    if (!Game().Get<IDiceRollProvider>().IsCanMakeRoll()) {
      // The button must come back from a roll that is refused.
      Press(button, OneIn(2) ? LongPressSeconds : 0);
      Wait(0.5);
      // As on a phone that sleeps with the game open.
      Game().WaitForServer();
      Game().Play.Pass(std::chrono::minutes(10 + Below(180)));
      Met().Add("OutOfEnergy");
      return true;
    }
    if (IsCalm()) return Press(button);
    const bool wantsToRunDry = Met()["OutOfEnergy"] == 0 && Counter("rate") < 10;
    if ((OneIn(8) || (wantsToRunDry && OneIn(2))) && Press(sight, "BetButton")) return true;
    return Press(button, Fancies("AutoRoll", 12) ? LongPressSeconds : 0);
  }

  bool Answer(const Sight& sight) override {
    if (!sight.Find("DiceButton")) return false;
    if (Game().Get<ClientData>().IsAutoDiceRoll.Value()) {
      return (IsLeaving() || IsCalm() || (!IsPatient() && OneIn(40))) && Press(sight.Find("DiceButton"));
    }
    if (IsPatient() || !sight.Find("DiceButton/Title=FASTER") || !Fancies("Skip", 15)) return false;
    if (!Press(sight.Find("DiceButton"))) return false;
    const DiceRollButton* const button = &*Game().Get<DiceRollUIPresenter>().DiceRollButton();
    if (button->State() == RollButtonState::SpeedUp) Met().Add("Skip");
    return true;
  }

  void OnAction(std::string_view id) override {
    if (id != "dice_roll") return;
    Met().Add("Roll");
    if (Counter("roll_rate") > 1) Met().Add("RaisedBet");
    if (Game().Get<ClientData>().IsAutoDiceRoll.Value()) Met().Add("AutoRoll");
  }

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
