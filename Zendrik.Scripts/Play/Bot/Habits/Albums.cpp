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

// Lunch boxes contain prizes, for which the bot trades duplicate cards.
class AlbumHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    const bool wantsAlbum = WantsToTry("Album", /*oneIn=*/40) || (CanTrade() && WantsToTry("LunchBox", /*oneIn=*/4));
    if (wantsAlbum) return PressInMenu(sight, "DailyButton");
    return WantsToTry("Finds", /*oneIn=*/80) && PressInMenu(sight, "CollectionItemsButton");
  }

  // The album has collections of cards, which come in packs. For duplicate cards, the player gets a lunch box, which
  // contains prizes. Finds are no cards, but things from chests. A whole set of them gives a prize, too.
  bool ActOnScreen(const BotSight& sight) override {
    // Popups come first, because the album is still shown behind them.
    if (sight.Find("PackScreen")) return OpenPack(sight);
    if (sight.Find("CompletedCollection")) return PressAndCount(sight, "CompletedCollection/Collect", "SetOfFinds");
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

  bool OpenPack(const BotSight& sight) {
    const bool isOpen = sight.Find("PackScreen/Collect");  // only then does this button appear
    if (!isOpen) return Wait(0.2);
    if (!IsInHurry() && OneIn(3)) return Drag(sight, "PackScreen/Cards", {300, 0});
    return PressAndCount(sight, "PackScreen/Collect", "Pack");
  }

  bool LookAtCollection(const BotSight& sight) {
    if (HasPlayedEnough() || OneIn(3)) return Press(sight, "CollectionWindow/Close");
    return Press(sight, OneIn(2) ? "CollectionWindow/PreviousButton" : "ItemCardTemplate");
  }

  // Grade1 is the cheapest lunch box. The bot doesn't trade all its cards at once: the Referee would take a long series
  // of trades for a standstill, because they aren't actions.
  bool ChooseLunchBox(const BotSight& sight) {
    if (WantsToLeave() || !CanTrade() || OneIn(2)) return Press(sight, "ExchangeScreen/Close");
    if (OneIn(8)) return Press(sight, "ExchangeScreen/InfoButton");
    return Press(sight, OneIn(3) ? "ExchangeScreen/ExchangeButton" : "Grade1/ExchangeButton");
  }

  // Finds are what the player has found in chests.
  bool LookAtFinds(const BotSight& sight) {
    if (HasPlayedEnough() || OneIn(2)) return PressAndCount(sight, "CollectionList/Close", "Finds");
    return Drag(sight, "CollectionList/Scroll", {0, static_cast<float>(RandomBetween(-700, 700))});
  }

  bool LookAtAlbum(const BotSight& sight) {
    const auto* const album = Game().Get<ClientData>().CollectionData.TryGetActiveAlbum();
    const bool isOver = !album;  // the album has ended while its screen was open
    if (WantsToLeave() || isOver || OneIn(3)) return PressAndCount(sight, "AlbumScreen/Close", "Album");
    if (CanTrade() && OneIn(2)) return Press(sight, "DuplicateButton");
    if (OneIn(8)) return Press(sight, "AlbumScreen/InfoButton");
    const std::string& collection = album->Collections[RandomBelow(album->Collections.size())];
    return Press(sight, collection);  // the button of a collection has its id as its name
  }

  // Once the chosen cards are worth enough for a lunch box, the ExchangeButton can be pressed.
  bool ChooseDuplicates(const BotSight& sight) {
    if (PressAndCount(sight, "DuplicatesPopup/ExchangeButton", "LunchBox")) return true;
    if (HasPlayedEnough() || OneIn(8)) return Press(sight, "DuplicatesPopup/Close");
    return Press(sight, "ButtonPlus") || Press(sight, OneIn(3) ? "ButtonCard" : "AutoSelectToggle");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    if (sight.Find("PackScreen")) return {"RestartOnPack", 60};
    return sight.Find("LunchBox") ? Moment{"RestartOnLunchBox", 60} : Moment{};
  }

  // The first of the Grades is the cheapest lunch box.
  bool CanTrade() const {
    const auto& exchanger = User().Metadata().CollectionsExchangers.Get(ExchangerId);
    return exchanger.GetDuplicatePoints(User(), exchanger.GetDuplicates(User())) >= exchanger.Grades.front().Points;
  }
};

const Learned<AlbumHabit> albumHabit({.Feature = "albums", .Expects = {"Album", "Finds"}, .Rank = -10});

// The line "cards ID..." in a script gives the player one copy of each of these cards.
const TourStep cardsStep("cards", [](SteppedGame& game, std::string_view ids) {
  std::istringstream list{std::string(ids)};
  for (std::string id; list >> id;) {
    game.ChangeClientAndServer([&](Shared::IUser& user) { user.GetCollectionItem(id).AddCopies(1); });
  }
});

}  // namespace

}  // namespace Zendrik::Game
