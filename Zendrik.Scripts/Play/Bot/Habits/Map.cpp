#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class MapHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    if (OneIn(4) && Press(sight, "MiningBubble")) return true;
    return WantsToTry("MineClaimed", /*oneIn=*/40) && Press(sight, "FlaggedGlobalMapButton");
  }

  bool ActOnScreen(const BotSight& sight) override {
    return AnswerPopup(sight) || (sight.Find("MiningScreen") && UseMap(sight));
  }

  // Press only succeeds if the popup is open and nothing covers it. So the bot tries one popup after the other.
  bool AnswerPopup(const BotSight& sight) {
    // This popup says that the player's people now bring more supplies.
    if (Press(sight, OneIn(4) ? "MiningLevelUp/SkipAnimation" : "MiningLevelUp/Close")) return true;

    // This one offers what they will bring in the next hours at once.
    const bool buys = !HasPlayedEnough() && OneIn(2);
    if (Press(sight, buys ? "MiningSkipOffer/SuccessBuy" : "MiningSkipOffer/Close")) return true;
    if (sight.Find("MiningPopup") && AnswerMine(sight)) return true;
    return sight.Find("GlobalMapLocationPopUpWindow") && AnswerLocation(sight);
  }

  // The popup shows what the player's people have gathered.
  bool AnswerMine(const BotSight& sight) {
    const bool skips = !HasPlayedEnough() && WantsToTry("MineSkipped", /*oneIn=*/4);
    if (skips && Press(sight, "MiningPopup/SkipTime")) return true;
    return Press(sight, "MiningPopup/Claim") || Press(sight, "MiningPopup/Close");
  }

  bool AnswerLocation(const BotSight& sight) {
    CountEvent("LocationInfo");
    const bool wantsToGo = sight.Find("NewLocationBadge/New") || (!HasPlayedEnough() && OneIn(8));
    if (wantsToGo && Press(sight, "GoToLocationButton")) return true;
    return Press(sight, "GlobalMapLocationPopUpWindow/Close");
  }

  // The map is open, and no popup lies over it.
  bool UseMap(const BotSight& sight) {
    if (WantsToLeave() || OneIn(5)) return Press(sight, "MiningScreen/Close");
    // WantsToTry is always true until the bot has collected for the first time. OneIn(2) lets it do other things too.
    const bool wantsToCollect = WantsToTry("MineClaimed", /*oneIn=*/3) && OneIn(2);
    if (wantsToCollect) return Press(sight, "OpenPopUpReward");
    // CharacterPin marks where the player is. A drag that begins there moves the whole map up or down.
    if (OneIn(4)) return Drag(sight, "CharacterPin", {0, static_cast<float>(RandomBetween(-500, 500))});
    if (OneIn(8)) return Press(sight, "BuilderWidget");  // the name of a base; a tap on it leads there
    return Press(sight, OneIn(4) ? "CharacterPin" : "PinViewObject/Pin");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("MiningScreen") ? Moment{"RestartOnMap", 60} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    if (id == "claim_afk_reward") CountEvent("MineClaimed");
    if (id == "afk_skip_time") CountEvent("MineSkipped");
    if (id == "claim_afk_reward" || id == "afk_skip_time") ExpectScreen("MiningRewardScreen");
  }
};

const Learned<MapHabit> mapHabit(
    {.Feature = "map", .Expects = {"LocationInfo", "MineClaimed", "MineSkipped", "RestartOnMap", "GlobalMapState"}});

}  // namespace
}  // namespace Zendrik::Game
