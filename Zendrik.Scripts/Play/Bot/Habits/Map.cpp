#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Collects what the player's people have gathered, and travels to other locations.
class MapHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    if (OneIn(4) && Press(sight, "MiningBubble")) return true;
    return IsNewOrOneIn("MineClaimed", 40) && Press(sight, "FlaggedGlobalMapButton");
  }

  bool Answer(const Sight& sight) override {
    return AnswerPopup(sight) || (sight.Find("MiningScreen") && UseMap(sight));
  }

  // Answers or closes a popup of the map. Returns false if none is open. Several may be open at the same time, in any
  // order. Press only succeeds for the one on top, so each of them is tried.
  bool AnswerPopup(const Sight& sight) {
    if (Press(sight, OneIn(4) ? "MiningLevelUp/SkipAnimation" : "MiningLevelUp/Close")) return true;
    const bool buys = !HasPlayedEnough() && OneIn(2);
    if (Press(sight, buys ? "MiningSkipOffer/SuccessBuy" : "MiningSkipOffer/Close")) return true;
    if (sight.Find("MiningPopup") && AnswerMine(sight)) return true;
    return sight.Find("GlobalMapLocationPopUpWindow") && AnswerLocation(sight);
  }

  // This popup shows what the player's people have gathered. Skips the time until they bring more, collects it, or
  // closes the popup.
  bool AnswerMine(const Sight& sight) {
    const bool skips = !HasPlayedEnough() && IsNewOrOneIn("MineSkipped", 4);
    if (skips && Press(sight, "MiningPopup/SkipTime")) return true;
    return Press(sight, "MiningPopup/Claim") || Press(sight, "MiningPopup/Close");
  }

  // This popup tells about a location. Always travels there if the player hasn't seen the location yet, and otherwise
  // rarely.
  bool AnswerLocation(const Sight& sight) {
    CountEvent("LocationInfo");
    const bool wantsToGo = sight.Find("NewLocationBadge/New") || (!HasPlayedEnough() && OneIn(8));
    if (wantsToGo && Press(sight, "GoToLocationButton")) return true;
    return Press(sight, "GlobalMapLocationPopUpWindow/Close");
  }

  // The map is open, and no popup lies over it. Closes it, collects what the player's people have gathered, drags the
  // map, or presses a place on it.
  bool UseMap(const Sight& sight) {
    if (HasPlayedEnough() || OnlyRolls() || OneIn(5)) return Press(sight, "MiningScreen/Close");
    if (IsNewOrOneIn("MineClaimed", 3) && OneIn(2)) return Press(sight, "OpenPopUpReward");
    if (OneIn(4)) return Drag(sight, "CharacterPin", {0, static_cast<float>(Between(-500, 500))});
    if (OneIn(8)) return Press(sight, "BuilderWidget");
    return Press(sight, OneIn(4) ? "CharacterPin" : "PinViewObject/Pin");
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("MiningScreen") ? Moment{"RestartOnMap", 60} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id == "claim_afk_reward") CountEvent("MineClaimed");
    if (id == "afk_skip_time") CountEvent("MineSkipped");
    if (id == "claim_afk_reward" || id == "afk_skip_time") MustShow("MiningRewardScreen");
  }
};

const Learned<MapHabit> mapHabit(
    {.Feature = "map", .Expects = {"LocationInfo", "MineClaimed", "MineSkipped", "RestartOnMap", "GlobalMapState"}});

}  // namespace
}  // namespace Zendrik::Game
