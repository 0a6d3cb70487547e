#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// It leaves the language alone, for other habits read the screen.
class SettingsHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    return Fancies("Renamed", 150) && PressInMenu(sight, OneIn(4) ? "ProfileButton" : "SettingsButton");
  }

  bool Answer(const Sight& sight) override {
    if (sight.Find("ProfileWindow")) return EditProfile(sight);
    if (Press(sight, "SdkScreen/Ok") || Press(sight, "DeleteAccountWindow/Success")) return true;
    if (!IsLeaving() && OneIn(2) && (Press(sight, "AccountWindow/Delete") || Press(sight, "LegalWindow/CopyId")))
      return true;
    for (const char* window : {"AccountWindow", "LegalWindow", "LanguageWindow", "GraphicsWindow"}) {
      if (Press(sight, window + std::string("/Close"))) return true;
    }
    if (!sight.Find("SettingsWindow")) return false;

    if (!IsLeaving() && Met()["Renamed"] == 0) return Press(sight, "SettingsWindow/EditProfile");
    // Nothing comes of it where the account is connected already.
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
