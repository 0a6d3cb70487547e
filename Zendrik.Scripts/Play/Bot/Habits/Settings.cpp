#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Changes the settings and the player's name. It never changes the language, because other habits know only the English
// texts.
class SettingsHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    return Fancies("Renamed", 150) && PressInMenu(sight, OneIn(4) ? "ProfileButton" : "SettingsButton");
  }

  // If the settings or one of their windows are open, lets the bot press something there.
  bool Answer(const Sight& sight) override {
    if (sight.Find("ProfileWindow")) return EditProfile(sight);

    // These windows are opened from the settings.
    if (Press(sight, "SdkScreen/Ok") || Press(sight, "DeleteAccountWindow/Success")) return true;
    if (!IsLeaving() && OneIn(2) && (Press(sight, "AccountWindow/Delete") || Press(sight, "LegalWindow/CopyId")))
      return true;
    for (const char* window : {"AccountWindow", "LegalWindow", "LanguageWindow", "GraphicsWindow"}) {
      if (Press(sight, window + std::string("/Close"))) return true;
    }
    return sight.Find("SettingsWindow") && ChangeSetting(sight);
  }

  // Presses something in the settings. The bot first wants to change the player's name.
  bool ChangeSetting(const Sight& sight) {
    if (!IsLeaving() && Met()["Renamed"] == 0) return Press(sight, "SettingsWindow/EditProfile");
    // Connecting the account gives a prize once. It does nothing if the account is already connected.
    if (!IsLeaving() && Met()["SocialRewardPaid"] == 0 && OneIn(2) && Press(sight, "ExecuteFacebookAction"))
      return true;
    if (IsLeaving() || OneIn(4)) return Press(sight, "SettingsWindow/Close");
    constexpr std::array buttons{"EditProfile", "Music",         "Vibration", "Fps45", "EditGraphic",
                                 "Language",    "AccountManage", "Support",   "Legacy"};
    return Press(sight, "SettingsWindow/" + std::string(buttons[Below(buttons.size())]));
  }

  void OnAction(std::string_view id) override {
    if (id == "fb_connected") Met().Add("SocialRewardPaid");
  }

  // Types a new name or chooses another picture, then accepts the changes.
  bool EditProfile(const Sight& sight) {
    if (IsLeaving()) return Press(sight, "ProfileWindow/Close");
    if (Met()["SocialRewardPaid"] == 0 && OneIn(4) && Press(sight, "ProfileWindow/FacebookButton")) return true;
    if (OneIn(3)) return Type(sight, "ProfileWindow/InputField", OneIn(3) ? "!" : "a");
    if (OneIn(2)) return Press(sight, "ProfileWindow/Choose");
    if (!Press(sight, "AcceptButton")) return Press(sight, "ProfileWindow/Close");
    Met().Add("Renamed");
    return true;
  }
};

const Learned<SettingsHabit> settingsHabit({.Feature = "menu", .Expects = {"Renamed"}});

}  // namespace
}  // namespace Zendrik::Game
