#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Tour.h"

namespace Zendrik::Game {
namespace {

class LiveEventsHabit : public Habit {
  using Habit::Habit;

  bool ActOnScreen(const BotSight& sight) override {
    if (Press(sight, "TournamentReward/Accept")) return true;

    // All popups about events have the button "BoostOk", but only the popup about a boost has a "Description".
    if (sight.Find("PveEventPopup")) CountEvent("PveEventPopup");
    if (sight.Find("BoostOk") && sight.Find("Description")) CountEvent("BoostPopup");
    if (sight.Find("TournamentTips")) CountEvent("TournamentTips");

    // A press on the grand prize shows what it contains. After every third roll of the dice, the bot presses nothing
    // that it needn't, and MayDisturbGame returns false.
    const bool looksAtPrize = MayDisturbGame() && OneIn(3);
    if (looksAtPrize && Press(sight, "Chest")) return true;
    if (Press(sight, "BoostOk")) return true;

    if (!sight.Find("TournamentScreen")) return false;
    if (HasPlayedEnough() || OneIn(3)) return Press(sight, "TournamentScreen/Close");
    return OneIn(2) ? Press(sight, "TournamentScreen/Info") : Drag(sight, "TournamentScreen/ScrollRect", {0, 500});
  }

  bool ActOnBoard(const BotSight& sight) override {
    if (WantsToTry("PveEventPopup", /*oneIn=*/25) && Press(sight, "PveEventIconItem/Click")) return true;
    if (WantsToTry("TournamentTips", /*oneIn=*/25) && Press(sight, "MiniEventIconItem_Tournament/Click")) return true;
    return OneIn(15) && Press(sight, "EventsPanel/Click");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    if (sight.Find("TournamentReward")) return {"RestartOnTournamentReward", 15};
    return sight.Find("UIMiniEventLoot/Banner") ? Moment{"RestartOnEventLoot", 60} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    if (id == "complete_tournament_0") CountEvent("TournamentClaimed");
  }
};

const Learned<LiveEventsHabit> liveEventsHabit(
    {.Feature = "events", .Expects = {"PveEventPopup", "BoostPopup", "TournamentTips", "RestartOnEventLoot"}});

class TrophyRoadHabit : public Habit {
  using Habit::Habit;

  // The trophy road is the screen with the power goals.
  bool ActOnScreen(const BotSight& sight) override {
    if (PressAndCount(sight, "TrophyContinue", "TrophyStage")) return true;
    if (Press(sight, "TrophyTips/Ok")) return true;
    if (!sight.Find("TrophyRoadScreen")) return false;
    CountEvent("TrophyRoad");
    if (HasPlayedEnough() || OneIn(2)) return Press(sight, "TrophyRoadScreen/Close");
    return OneIn(2) ? Press(sight, "TrophyRoadScreen/InfoButton") : Drag(sight, "TrophyRoadScreen/Road", {0, 600});
  }

  bool ActOnBoard(const BotSight& sight) override {
    return WantsToTry("TrophyRoad", /*oneIn=*/40) && Press(sight, "PowerPill");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("TrophyContinue") ? Moment{"RestartOnTrophyStage", 10} : Moment{};
  }
};

const Learned<TrophyRoadHabit> trophyRoadHabit({.Feature = "trophy_road", .Expects = {"TrophyRoad", "TrophyStage"}});

// The line "until-event ID" in a script lets time pass until this event has begun.
void PassUntilEvent(SteppedGame& game, std::string_view id) {
  for (int jumps = 0; !game.User().GetEvent(id).IsActive(); ++jumps) {
    if (jumps > 200) throw Framework::Error("it never runs");  // more than a day has passed
    game.WaitForServer();
    game.Play.Pass(std::chrono::minutes(10));
    game.Player.Frames(2);
  }
}

const TourStep untilEventStep("until-event", &PassUntilEvent);

}  // namespace
}  // namespace Zendrik::Game
