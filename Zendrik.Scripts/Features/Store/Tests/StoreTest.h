/*
 * Fixture that starts a game with the store, changes counters on client and server alike, and
 * wraps the presses for paying, collecting and closing.
 */
#pragma once

#include <fstream>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {

// A player on the board, to whom the store is open.
class StoreTest : public GameTest {
 protected:
  StoreTest() {
    StartAt = "board+store";
    Player.Patience = 20;
  }

  void StartWithOffers() {
    Start();
    // With 48 rolls made the chain's button appears, and the tests go on from there.
    Set("rolls_made", 48);
    Player.Wait("treasure_trail/OfferButton");
  }

  void Set(std::string_view counter, std::int64_t amount) {
    WaitForServer();
    // The server takes the client's time first, so both sides change the counter at the same
    // moment.
    ServerUser().Time().CurrentTime.SetValue(User().Time().Now());
    User().GetCounter(counter).SetAmount(amount);
    ServerUser().GetCounter(counter).SetAmount(amount);
  }

  std::int64_t Has(std::string_view counter) const { return User().GetCounter(counter).Amount(); }

  void Collect(const std::string& screen = "RewardScreen") {
    Player.Click(screen + "/Collect");
    // Waiting keeps the next press from meeting a screen that is still closing.
    Player.WaitUntilGone(screen);
  }

  void Close(const std::string& screen) {
    Player.Click(screen + "/Close");
    Player.WaitUntilGone(screen);
  }

  void Pay() {
    Player.Click("LocalShopDialog/Pay");
    Collect();
  }

  void ExpectEqualStates() {
    WaitForServer();
    // An empty text means that the two states agree.
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  }

  // The lines at the collector that hold both.
  int Reported(std::string_view one, std::string_view other) const {
    int count = 0;
    std::ifstream file(DataFolder.parent_path() / "Services" / "Analytics.csv");
    for (std::string line; std::getline(file, line);)
      count += line.find(one) != line.npos && line.find(other) != line.npos;
    return count;
  }
};

}  // namespace Zendrik::Game
