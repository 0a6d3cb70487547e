#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Collects what the player's people have gathered, and travels to other locations.
class MapHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    if (OneIn(4) && Press(sight, "MiningBubble")) return true;
    return Fancies("MineClaimed", 40) && Press(sight, "FlaggedGlobalMapButton");
  }

  bool Answer(const Sight& sight) override {
    return AnswerPopup(sight) || (sight.Find("MiningScreen") && UseMap(sight));
  }

  // Several popups may be open at the same time, in any order. Only the buttons of the one on top can be pressed, so
  // each of them is tried.
  bool AnswerPopup(const Sight& sight) {
    if (Press(sight, OneIn(4) ? "MiningLevelUp/SkipAnimation" : "MiningLevelUp/Close")) return true;
    if (Press(sight, !IsLeaving() && OneIn(2) ? "MiningSkipOffer/SuccessBuy" : "MiningSkipOffer/Close")) return true;

    if (sight.Find("MiningPopup")) {
      if (!IsLeaving() && Fancies("MineSkipped", 4) && Press(sight, "MiningPopup/SkipTime")) return true;
      if (Press(sight, "MiningPopup/Claim") || Press(sight, "MiningPopup/Close")) return true;
    }

    if (sight.Find("GlobalMapLocationPopUpWindow")) {
      Met().Add("LocationInfo");
      const bool wantsToGo = sight.Find("NewLocationBadge/New") || (!IsLeaving() && OneIn(8));
      if (wantsToGo && Press(sight, "GoToLocationButton")) return true;
      if (Press(sight, "GlobalMapLocationPopUpWindow/Close")) return true;
    }
    return false;
  }

  // Presses something on the map itself, or drags the map.
  bool UseMap(const Sight& sight) {
    if (IsLeaving() || IsCalm() || OneIn(5)) return Press(sight, "MiningScreen/Close");
    if (Fancies("MineClaimed", 3) && OneIn(2)) return Press(sight, "OpenPopUpReward");
    if (OneIn(4)) return Drag(sight, "CharacterPin", {0, static_cast<float>(Between(-500, 500))});
    if (OneIn(8)) return Press(sight, "BuilderWidget");
    return Press(sight, OneIn(4) ? "CharacterPin" : "PinViewObject/Pin");
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("MiningScreen") ? Moment{"RestartOnMap", 60} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id == "claim_afk_reward") Met().Add("MineClaimed");
    if (id == "afk_skip_time") Met().Add("MineSkipped");
    if (id == "claim_afk_reward" || id == "afk_skip_time") MustTell("MiningRewardScreen");
  }
};

const Learned<MapHabit> mapHabit(
    {.Feature = "map", .Expects = {"LocationInfo", "MineClaimed", "MineSkipped", "RestartOnMap", "GlobalMapState"}});

}  // namespace
}  // namespace Zendrik::Game
