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

// Opens packs, leafs through the album and the finds, and trades duplicates when they are worth a lunch box.
class AlbumHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    if (Fancies("Album", 40) || (CanTrade() && Fancies("LunchBox", 4))) return PressInMenu(sight, "DailyButton");
    return Fancies("Finds", 80) && PressInMenu(sight, "CollectionItemsButton");
  }

  bool Answer(const Sight& sight) override {
    if (sight.Find("PackScreen")) {
      if (!sight.Find("PackScreen/Collect")) return Wait(0.2);
      if (!IsCalm() && OneIn(3)) return Drag(sight, "PackScreen/Cards", {300, 0});
      return Count("Pack", Press(sight, "PackScreen/Collect"));
    }
    if (sight.Find("CompletedCollection")) return Count("SetOfFinds", Press(sight, "CompletedCollection/Collect"));
    if (sight.Find("LunchBox")) return Press(sight, "Collect");
    for (const char* note : {"AlbumTips", "RatesPopup"}) {
      if (sight.Find(note)) return Press(sight, fmt::format("{}/Ok", note));
    }
    if (sight.Find("CardViewing")) return Press(sight, OneIn(2) ? "CardViewing/NextButton" : "CardViewing/Close");
    if (sight.Find("CollectionWindow")) {
      if (IsLeaving() || OneIn(3)) return Press(sight, "CollectionWindow/Close");
      return Press(sight, OneIn(2) ? "CollectionWindow/PreviousButton" : "ItemCardTemplate");
    }
    if (sight.Find("DuplicatesPopup")) return Choose(sight);
    if (sight.Find("ExchangeScreen")) {
      if (IsLeaving() || IsCalm() || !CanTrade() || OneIn(6)) return Press(sight, "ExchangeScreen/Close");
      return Press(sight, OneIn(8)   ? "ExchangeScreen/InfoButton"
                          : OneIn(3) ? "ExchangeScreen/ExchangeButton"
                                     : "Grade1/ExchangeButton");
    }
    if (sight.Find("AlbumScreen")) return Leaf(sight);
    if (!sight.Find("CollectionList")) return false;
    return IsLeaving() || OneIn(2) ? Count("Finds", Press(sight, "CollectionList/Close"))
                                   : Drag(sight, "CollectionList/Scroll", {0, static_cast<float>(Between(-700, 700))});
  }

  bool Leaf(const Sight& sight) {
    const auto* const album = Game().Get<ClientData>().CollectionData.TryGetActiveAlbum();
    if (IsLeaving() || IsCalm() || !album || OneIn(3)) return Count("Album", Press(sight, "AlbumScreen/Close"));
    if (CanTrade()) return Press(sight, "DuplicateButton");
    return Press(sight, OneIn(8) ? "AlbumScreen/InfoButton" : album->Collections[Below(album->Collections.size())]);
  }

  bool Choose(const Sight& sight) {
    if (Count("LunchBox", Press(sight, "DuplicatesPopup/ExchangeButton"))) return true;
    if (IsLeaving() || OneIn(8)) return Press(sight, "DuplicatesPopup/Close");
    return Press(sight, "ButtonPlus") || Press(sight, OneIn(3) ? "ButtonCard" : "AutoSelectToggle");
  }

  Moment MomentToRestart(const Sight& sight) override {
    if (sight.Find("PackScreen")) return {"RestartOnPack", 60};
    return sight.Find("LunchBox") ? Moment{"RestartOnLunchBox", 60} : Moment{};
  }

  bool Count(std::string_view what, bool hasHappened) {
    if (hasHappened) Met().Add(what);
    return hasHappened;
  }

  bool CanTrade() const {
    const auto& exchanger = User().Metadata().CollectionsExchangers.Get(ExchangerId);
    return exchanger.GetDuplicatePoints(User(), exchanger.GetDuplicates(User())) >= exchanger.Grades.front().Points;
  }
};

const Learned<AlbumHabit> albumHabit({.Feature = "albums", .Expects = {"Album", "Finds"}, .Rank = -10});

// cards ID...: a copy of each.
const TourStep cardsStep("cards", [](SteppedGame& game, std::string_view ids) {
  std::istringstream list{std::string(ids)};
  for (std::string id; list >> id;) {
    game.ChangeBoth([&](Shared::IUser& user) { user.GetCollectionItem(id).AddCopies(1); });
  }
});

}  // namespace

}  // namespace Zendrik::Game
