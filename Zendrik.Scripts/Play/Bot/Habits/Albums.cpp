#include <fmt/format.h>

#include <sstream>

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Tour.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

namespace {

// Opens packs of cards, looks at the cards in the album, and trades duplicates for a lunch box when they are worth
// enough.
class AlbumHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    const bool wantsAlbum = IsNewOrOneIn("Album", 40) || (CanTrade() && IsNewOrOneIn("LunchBox", 4));
    if (wantsAlbum) return PressInMenu(sight, "DailyButton");
    return IsNewOrOneIn("Finds", 80) && PressInMenu(sight, "CollectionItemsButton");
  }

  // Lets the bot press something on whichever screen of the album is open. Returns false if none is. Popups are asked
  // for first, because the album is still shown behind them.
  bool Answer(const Sight& sight) override {
    if (sight.Find("PackScreen")) return OpenPack(sight);
    if (sight.Find("CompletedCollection")) {
      return CountEventIf(Press(sight, "CompletedCollection/Collect"), "SetOfFinds");
    }
    if (sight.Find("LunchBox")) return Press(sight, "Collect");
    for (const char* popup : {"AlbumTips", "RatesPopup"}) {
      if (sight.Find(popup)) return Press(sight, fmt::format("{}/Ok", popup));
    }
    if (sight.Find("CardViewing")) return Press(sight, OneIn(2) ? "CardViewing/NextButton" : "CardViewing/Close");
    if (sight.Find("CollectionWindow")) return LookAtCollection(sight);
    if (sight.Find("DuplicatesPopup")) return ChooseDuplicates(sight);
    if (sight.Find("ExchangeScreen")) return ChooseLunchBox(sight);
    if (sight.Find("AlbumScreen")) return LookAtAlbum(sight);
    return sight.Find("CollectionList") && LookAtFinds(sight);
  }

  bool OpenPack(const Sight& sight) {
    // The button only appears once the pack is open.
    if (!sight.Find("PackScreen/Collect")) return Wait(0.2);
    if (!OnlyRolls() && OneIn(3)) return Drag(sight, "PackScreen/Cards", {300, 0});
    return CountEventIf(Press(sight, "PackScreen/Collect"), "Pack");
  }

  // Looks at the cards of one collection in the album.
  bool LookAtCollection(const Sight& sight) {
    if (HasPlayedEnough() || OneIn(3)) return Press(sight, "CollectionWindow/Close");
    return Press(sight, OneIn(2) ? "CollectionWindow/PreviousButton" : "ItemCardTemplate");
  }

  // Chooses the lunch box for which duplicates are traded, mostly the cheapest.
  bool ChooseLunchBox(const Sight& sight) {
    if (HasPlayedEnough() || OnlyRolls() || !CanTrade() || OneIn(6)) return Press(sight, "ExchangeScreen/Close");
    if (OneIn(8)) return Press(sight, "ExchangeScreen/InfoButton");
    return Press(sight, OneIn(3) ? "ExchangeScreen/ExchangeButton" : "Grade1/ExchangeButton");
  }

  bool LookAtFinds(const Sight& sight) {
    if (HasPlayedEnough() || OneIn(2)) return CountEventIf(Press(sight, "CollectionList/Close"), "Finds");
    return Drag(sight, "CollectionList/Scroll", {0, static_cast<float>(Between(-700, 700))});
  }

  // Opens a collection of the album, or the screen on which duplicates are traded.
  bool LookAtAlbum(const Sight& sight) {
    const auto* const album = Game().Get<ClientData>().CollectionData.TryGetActiveAlbum();
    if (HasPlayedEnough() || OnlyRolls() || !album || OneIn(3))
      return CountEventIf(Press(sight, "AlbumScreen/Close"), "Album");
    if (CanTrade()) return Press(sight, "DuplicateButton");
    return Press(sight, OneIn(8) ? "AlbumScreen/InfoButton" : album->Collections[Below(album->Collections.size())]);
  }

  // Chooses the duplicates that are traded. The button that trades them can be pressed once they are worth enough.
  bool ChooseDuplicates(const Sight& sight) {
    if (CountEventIf(Press(sight, "DuplicatesPopup/ExchangeButton"), "LunchBox")) return true;
    if (HasPlayedEnough() || OneIn(8)) return Press(sight, "DuplicatesPopup/Close");
    return Press(sight, "ButtonPlus") || Press(sight, OneIn(3) ? "ButtonCard" : "AutoSelectToggle");
  }

  Moment MomentToRestart(const Sight& sight) override {
    if (sight.Find("PackScreen")) return {"RestartOnPack", 60};
    return sight.Find("LunchBox") ? Moment{"RestartOnLunchBox", 60} : Moment{};
  }

  // Counts `what` if it has happened. Returns whether it has.
  bool CountEventIf(bool hasHappened, std::string_view what) {
    if (hasHappened) CountEvent(what);
    return hasHappened;
  }

  // Returns true if the player's duplicates are worth at least the cheapest lunch box.
  bool CanTrade() const {
    const auto& exchanger = User().Metadata().CollectionsExchangers.Get(ExchangerId);
    return exchanger.GetDuplicatePoints(User(), exchanger.GetDuplicates(User())) >= exchanger.Grades.front().Points;
  }
};

const Learned<AlbumHabit> albumHabit({.Feature = "albums", .Expects = {"Album", "Finds"}, .Rank = -10});

// The step "cards ID..." of a tour gives the player one copy of each of these cards.
const TourStep cardsStep("cards", [](SteppedGame& game, std::string_view ids) {
  std::istringstream list{std::string(ids)};
  for (std::string id; list >> id;) {
    game.ChangeBoth([&](Shared::IUser& user) { user.GetCollectionItem(id).AddCopies(1); });
  }
});

}  // namespace

}  // namespace Zendrik::Game
