#include "Orvane.Local.Shared/Bosses/BossData.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

class BoardHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    return sight.Find("NewLocationWidget") && WantsToTry("NewLocation", /*oneIn=*/10) &&
           Press(sight, "NewLocationWidget/Open");
  }

  bool ActOnScreen(const BotSight& sight) override {
    // While another board is loading, nothing can be pressed.
    constexpr double oneFrame = 0;  // Wait always waits for at least one frame
    if (sight.Find("PathLoadingScreen")) return Wait(oneFrame);
    if (Press(sight, "Collect")) return true;  // takes a prize that is shown

    // During auto roll, a countdown collects the prizes. If another screen has stopped the countdown, the player has to
    // press this button. The bot can't tell, so it only presses the button now and then.
    if (sight.Find("IsActiveAutoCollectButton") && OneIn(300) && Press(sight, "IsActiveAutoCollectButton")) return true;

    if (sight.Find("NewLocationPopup")) {
      const bool travels = WantsToTry("NewLocation", /*oneIn=*/2);
      return Press(sight, travels ? "NewLocationPopup/Go" : "NewLocationPopup/Stay");
    }
    if (sight.Find("ForkScreen")) {
      const bool goesLeft = Prefers("LeftWay", /*other=*/"RightWay");
      return Press(sight, goesLeft ? "LeftWay/Go" : "RightWay/Go");
    }
    // After a fight with a boss, this button closes the boss's screen.
    return sight.Find("ContinueButton") && OneIn(4) && Press(sight, "ContinueButton");
  }

  // The bot likes to restart the game at bad moments: {"RestartAtFork", 20} means in one of 20 turns at a fork.
  Moment MomentToRestart(const BotSight& sight) override {
    if (sight.Find("ForkScreen")) return {"RestartAtFork", 20};
    if (sight.Find("BossFightScreen")) return {"RestartAtBoss", 20};
    if (IsInFight()) return {"RestartInFight", 250};
    const bool isWalking = _board && _board->Character->IsMoving;
    return isWalking ? Moment{"RestartInWalk", 400} : Moment{};
  }

  // The bot counts these events, because a long run fails if one of them never happens.
  void AfterGameAction(std::string_view id) override {
    if (id == "path_decision_left") CountEvent("LeftWay");
    if (id == "path_decision_right") CountEvent("RightWay");
    for (const Shared::BossDescription& boss : User().Metadata().Bosses) {
      if (id == boss.GrabAction) CountEvent("Boss");
    }
    for (const Shared::PathDescription& path : User().Metadata().Paths) {
      if (id == path.StartAction) CountEvent("NewLocation");
    }
    if (id == "make_step") ExpectBossScreen();  // the step may have led to a boss
  }

  // ExpectScreen remembers the screen, and an error is thrown if it never comes.
  void ExpectBossScreen() {
    for (const Shared::BossDescription& boss : User().Metadata().Bosses) {
      const bool hasMetBoss = User().GetBoss(boss.Id()).Active.Value();
      if (hasMetBoss) ExpectScreen("BossFightScreen");
    }
  }

  // Called in every turn of the test bot. Counts its fights, and those that it has lost.
  void Watch() override {
    // After a lost fight, the character is revived, and OnRevived counts it. Each board has a character of its own.
    PathSceneRoot* const board = Game().Get<PathSceneProvider>().Root();
    if (board && board != _board.Get()) {
      _board = *board;
      _revivals = board->Character->Revived.Listen(Framework::On<&BoardHabit::OnRevived>(this));
    }

    const bool isInFight = IsInFight();
    if (isInFight && !_wasInFight) CountEvent("Fight");
    _wasInFight = isInFight;
  }

  void BeforeRestart() override {
    _revivals = {};
    _board = {};
  }

  bool IsInFight() const { return Game().Get<ClientData>().IsInCombat.Value(); }
  void OnRevived() { CountEvent("LostFight"); }

  Engine::Ref<PathSceneRoot> _board;
  Framework::Subscription _revivals;
  bool _wasInFight = false;
};

const Learned<BoardHabit> boardHabit({.Expects = {"Fight", "Boss", "LeftWay", "RightWay", "NewLocation",
                                                  "RestartAtFork", "RestartAtBoss", "RestartInFight", "RestartInWalk"},
                                      .Rank = 100});

}  // namespace
}  // namespace Zendrik::Game
