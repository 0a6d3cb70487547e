#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Never changes the language, because other habits know only the English texts.
class SettingsHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    return WantsToTry("Renamed", /*oneIn=*/150) && PressInMenu(sight, OneIn(4) ? "ProfileButton" : "SettingsButton");
  }

  bool ActOnScreen(const BotSight& sight) override {
    if (sight.Find("ProfileWindow")) return EditProfile(sight);

    // These two windows only say something.
    if (Press(sight, "SdkScreen/Ok") || Press(sight, "DeleteAccountWindow/Success")) return true;

    // Once the bot has played enough, it only closes windows, in ChangeSetting as well.
    const bool wantsToPress = !HasPlayedEnough() && OneIn(2);
    if (wantsToPress && (Press(sight, "AccountWindow/Delete") || Press(sight, "LegalWindow/CopyId"))) return true;
    for (const char* window : {"AccountWindow", "LegalWindow", "LanguageWindow", "GraphicsWindow"}) {
      if (Press(sight, window + std::string("/Close"))) return true;
    }
    return sight.Find("SettingsWindow") && ChangeSetting(sight);
  }

  bool ChangeSetting(const BotSight& sight) {
    if (HasPlayedEnough()) return Press(sight, "SettingsWindow/Close");

    if (HowOften("Renamed") == 0) return Press(sight, "SettingsWindow/EditProfile");

    // The next button connects the player's account to a social network, which gives a prize once.
    const bool wantsToConnect = HowOften("SocialRewardPaid") == 0 && OneIn(2);
    if (wantsToConnect && Press(sight, "ExecuteFacebookAction")) return true;
    if (OneIn(4)) return Press(sight, "SettingsWindow/Close");
    constexpr std::array buttons{"EditProfile", "Music",         "Vibration", "Fps45", "EditGraphic",
                                 "Language",    "AccountManage", "Support",   "Legacy"};
    return Press(sight, "SettingsWindow/" + std::string(buttons[RandomBelow(buttons.size())]));
  }

  void AfterGameAction(std::string_view id) override {
    if (id == "fb_connected") CountEvent("SocialRewardPaid");
  }

  bool EditProfile(const BotSight& sight) {
    if (HasPlayedEnough()) return Press(sight, "ProfileWindow/Close");

    // This button connects the player's account to a social network, which gives a prize once.
    const bool wantsToConnect = HowOften("SocialRewardPaid") == 0 && OneIn(4);
    if (wantsToConnect && Press(sight, "ProfileWindow/FacebookButton")) return true;

    // Add a letter to the name, or "!", which isn't allowed in names. After "!", AcceptButton can't be pressed.
    if (OneIn(3)) return Type(sight, "ProfileWindow/InputField", OneIn(3) ? "!" : "a");
    if (OneIn(2)) return Press(sight, "ProfileWindow/Choose");  // chooses a picture
    return PressAndCount(sight, "AcceptButton", "Renamed") || Press(sight, "ProfileWindow/Close");
  }
};

const Learned<SettingsHabit> settingsHabit({.Feature = "menu", .Expects = {"Renamed"}});

}  // namespace
}  // namespace Zendrik::Game
