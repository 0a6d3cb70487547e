// The game's own events, and its tournament at the server.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "Engine/Tests/TemporaryFolder.h"
#include "LocalGame/NewPlayer.h"
#include "LocalServer/Companion.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardDescription.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Sets the clock to Begin and starts a server; the minutes that tests name count from there. Some
// tests play through companions, which give both the client's user and the server's state of a
// player, and the others move the time of a UserClientData by hand.
class LiveEvents : public testing::Test {
 protected:
  // A round of the tournament begins here, and lasts 290 minutes of 300.
  static constexpr std::int64_t Begin = 1'800'000'000'000, Minute = 60'000;

  LiveEvents() {
    _now.Set(Begin);
    StartServer();
  }

  // Called again, it restarts the server over the same folder, so what was stored is found again.
  // The companions were made with a reference to the old services and must go before emplace
  // destroys those.
  void StartServer() {
    _ann.reset();
    _bob.reset();
    _services.emplace(_folder, ServicesOptions{.Seed = 5, .Now = &_now, .StartAt = "board+events+albums+base+heists"});
  }
  Companion& Ann() { return _ann ? *_ann : _ann.emplace(*_services, "ann"); }
  Companion& Bob() { return _bob ? *_bob : _bob.emplace(*_services, "bob"); }
  // The minute counts from Begin, not from where the clock stands: GoTo(291) after GoTo(289) moves
  // it by two. Serve then gives the server a turn at the new time.
  void GoTo(std::int64_t minute) {
    _now.Set(Begin + minute * Minute);
    _services->Serve();
  }
  // Puts points straight into the counter on both sides, because a change on one alone would leave
  // client and server with different games. A failed ASSERT leaves this helper but not the test
  // that called it.
  static void Score(Companion& player, std::int64_t points, const char* counter = "tournament_0_points") {
    ASSERT_TRUE(player.Make("empty"));
    player.User().GetCounter(counter).Add(points);
    player.AtServer().State().GetCounter(counter).Add(points);
    ASSERT_TRUE(player.Make("empty"));
  }
  // Reads the copy that the client holds, and gives null if there is no tournament in it. The
  // server's pushes change that copy, so the tests ask again instead of keeping the pointer.
  static const TournamentData* EntryOf(Companion& player) {
    const auto& entries = player.User().ReadOnly().Tournaments;
    EXPECT_LE(entries.Events.Count(), 1);
    for (const auto& [index, entry] : entries) return &entry;
    return nullptr;
  }
  static std::int64_t PointsAt(const TournamentData& entry, int place) { return entry.Users[place].Points.Value(); }
  // Whatever the client's own rules say.
  bool IsAccepted(Companion& player, const char* action, std::int64_t minute) {
    // The message carries the given minute as its time, whatever the server's clock says, so a
    // test can send a command that is late or comes from a wrong clock.
    const auto& actions = player.Metadata().Actions;
    return player.Send(ActionMakeRequest(actions.Enum(), actions.Get(action), Begin + minute * Minute)).IsRight();
  }
  static std::int64_t SupplyOf(Companion& player) { return player.AtServer().State().GetCounter("supply").Amount(); }

  Engine::TemporaryFolder _folder;
  Framework::SetNow _now;
  std::optional<LocalServices> _services;
  std::optional<Companion> _ann, _bob;
};

// The sixty starts are 61 days and 53 minutes apart. As 61 is five more than eight weeks, the
// weekday moves on, and the minutes add up to 59 * 53 = 3127, over two days, so the hours of the
// day are gone through as well.
TEST_F(LiveEvents, SomeRunOnWhateverDayAPlayerStarts) {
  std::set<std::string> met;
  for (std::int64_t step = 0; step < 60; ++step) {
    UserClientData user(_services->Room.Metadata());
    Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + step * (61 * DayMs + 53 * Minute), "everything");
    user.ActivateAll();
    int boosts = 0, others = 0;
    for (const auto& [description, event] : user.Events()) {
      if (!event.IsActive() || dynamic_cast<AlbumEventData*>(&event)) continue;
      met.insert(description.Id());
      ++(dynamic_cast<MiniEventData*>(&event) ? boosts : others);
      EXPECT_LE(event.GetRemainingTime(), 12 * 60 * Minute);
    }
    EXPECT_THAT(boosts, testing::AnyOf(1, 2)) << step;
    EXPECT_GE(others, 1) << step;
    user.DeactivateAll();
  }
  EXPECT_EQ(met.size(), 9u);
}

TEST_F(LiveEvents, ABoostOfPrizesRunsOnlyWhileThereAreAny) {
  // The first element gives the list its type, so the second can be plain braces. The number is
  // the amount at which nothing is left to win: 500 points, or one completed album.
  for (const auto& [boost, counter, whenAllAreWon] : {std::tuple("mini_event_collector", "pve_event_0_points", 500),
                                                      {"mini_event_album_fever", "album_completed", 1}}) {
    SCOPED_TRACE(boost);
    UserClientData user(_services->Room.Metadata());
    Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + 130 * Minute, "board+events+albums");
    user.ActivateAll();
    // The timer is in milliseconds and the clock stands still, so the boost has time left in all
    // three rounds, and the prize counter alone ends and revives it.
    user.GetCounter(std::string(boost) + "_timer").SetAmount(Minute);
    for (int round = 0; round < 3; ++round) {
      EXPECT_TRUE(user.GetEvent(boost).IsActive());
      user.GetCounter(counter).SetAmount(whenAllAreWon);
      EXPECT_FALSE(user.GetEvent(boost).IsActive());
      user.GetCounter(counter).SetAmount(0);
    }
    user.DeactivateAll();
  }
}

// Each row measures one effect on a new player without the boost and on another with it, and
// derives the second value from the first, so no plain amount has to be written down here.
TEST_F(LiveEvents, EachBoostDoesWhatItsPopupSays) {
  const auto gain = [](IUser& user, const char* counter, const Reward& reward) {
    const std::int64_t before = user.GetCounter(counter).Amount();
    reward.Award(user);
    return user.GetCounter(counter).Amount() - before;
  };
  const auto actionOf = [](IUser& user, std::string_view id) -> auto& { return user.Metadata().Actions.Get(id); };
  const struct {
    const char* Event;
    std::function<std::int64_t(IUser&)> Measure;
    std::int64_t (*Boosted)(std::int64_t plain);
  } boosts[] = {
      {"mini_event_resource_boost",
       [&](IUser& user) { return gain(user, "supply", *user.Metadata().Tiles.Get("supply").StandReward); },
       [](std::int64_t plain) { return plain * 2; }},
      {"mini_event_collector",
       [&](IUser& user) { return gain(user, "pve_event_0_points", *user.Metadata().Tiles.Get("chest").StandReward); },
       [](std::int64_t plain) { return plain * 2; }},
      {"mini_event_high_roller",
       [&](IUser& user) { return actionOf(user, "set_rate_50").Requirement->IsMet(user) ? 50 : 10; },
       [](std::int64_t) -> std::int64_t { return 50; }},
      {"mini_event_card_boom", [&](IUser& user) { return GetCardsInPack(user, "collection_items_pack_t3"); },
       [](std::int64_t plain) { return plain + 1; }},
      {"mini_event_album_fever",
       [&](IUser& user) {
         return gain(user, "supply", *actionOf(user, user.Metadata().Collections.Enum()[0].ClaimAction).Reward);
       },
       [](std::int64_t plain) { return plain * 3 / 2; }},
      {"mini_event_base_rush",
       [&](IUser& user) {
         // The counter is raised, but no building. The whole supply is returned instead of a gain:
         // both players start alike, so the 600 more are what the boost paid on the way.
         for (int upgrade = 0; upgrade < 11; ++upgrade) user.GetCounter("buildings_upgraded").Add(1);
         return user.GetCounter("supply").Amount();
       },
       [](std::int64_t plain) { return plain + 600; }},
  };
  for (const auto& boost : boosts) {
    SCOPED_TRACE(boost.Event);
    std::int64_t measured[2];
    for (const bool isBoosted : {false, true}) {
      UserClientData user(_services->Room.Metadata());
      // In the hour of the mega heist, with the album fever's time taken away.
      Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + 130 * Minute, "board+events+albums+base");
      user.ActivateAll();
      user.GetCounter("mini_event_album_fever_timer").SetAmount(0);
      // Has to come after the line above, or the album fever's own row would have its minute taken
      // away again.
      user.GetCounter(std::string(boost.Event) + "_timer").SetAmount(isBoosted ? Minute : 0);
      // Also makes sure that the schedule isn't running this boost by itself at minute 130, which
      // would spoil the plain measure.
      ASSERT_EQ(user.GetEvent(boost.Event).IsActive(), isBoosted);
      measured[isBoosted] = boost.Measure(user);
      user.DeactivateAll();
    }
    // Equality alone would let a plain value of zero pass, since 0 * 2 is 0 as well, and a high
    // roller's 50 if the plain player had it too.
    EXPECT_GT(measured[1], measured[0]);
    EXPECT_EQ(measured[1], boost.Boosted(measured[0]));
  }
}

// Forty draws are made at minute 10, where the third kind beside small and big is large, and forty
// at minute 130, where it is mega. The amounts hold for a roll rate of 2.
TEST_F(LiveEvents, RaidsAndHeistsPayMedalsAndTheMegaHeistTakesThePlaceOfTheLargeOne) {
  for (const bool isMega : {false, true}) {
    UserClientData user(_services->Room.Metadata());
    Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + (isMega ? 130 : 10) * Minute, "board+events+base+raids+heists");
    user.ActivateAll();
    const auto medalsOf = [&](const Reward& reward) {
      const std::int64_t before = user.GetCounter("tournament_0_points").Amount();
      reward.Award(user);
      return user.GetCounter("tournament_0_points").Amount() - before;
    };
    user.GetCounter("roll_rate").SetAmount(2);
    EXPECT_EQ(medalsOf(*user.Metadata().Raids.Get("default").TrueReward), 80);
    EXPECT_EQ(medalsOf(*user.Metadata().Raids.Get("default").FalseReward), 40);

    std::map<std::string, std::int64_t> medals;
    for (int round = 0; round < 40; ++round) {
      // The card draws the kind and leaves it in heist_kind. The cast to a reference throws if the
      // card is of another class.
      dynamic_cast<const AutoChanceCardDescription&>(user.Metadata().ChanceCards.Get("chance_card_guest"))
          .Reward->Award(user);
      const std::string kind =
          std::array{"none", "small", "big", "large", "mega"}[user.GetCounter("heist_kind").Amount()];
      medals[kind] = medalsOf(*user.Metadata().Actions.Get("heist_" + kind).Reward);
    }
    // The maps must be equal, so a fourth kind fails the test even if it paid nothing. The
    // parentheses keep the commas in the braces from splitting the macro's arguments.
    EXPECT_EQ(medals, (decltype(medals){{"small", 60}, {"big", 100}, {isMega ? "mega" : "large", 160}}));
    user.DeactivateAll();
  }
}

TEST_F(LiveEvents, NeitherHuntNorTournamentPaysBeforeItsLesson) {
  for (const auto& [lesson, counter] :
       {std::pair("events", "pve_event_0_points"), {"tournament", "tournament_0_points"}}) {
    UserClientData user(_services->Room.Metadata());
    Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + 10 * Minute, lesson + std::string("_1"));
    // More than the 150 rolls at which a beginner is let into the tournament, so that the lesson
    // is what holds the points back.
    user.GetCounter("rolls_made").SetAmount(200);
    user.ActivateAll();
    for (const bool isTaught : {false, true}) {
      if (isTaught) user.Metadata().Actions.Get(fmt::format("finish_{}_lesson", lesson)).Reward->Award(user);
      user.Metadata().Tiles.Get("chest").StandReward->Award(user);
      user.Metadata().Raids.Get("default").TrueReward->Award(user);
      EXPECT_EQ(user.GetCounter(counter).Amount() > 0, isTaught) << counter;
    }
    user.DeactivateAll();
  }
}

// The boost's turn runs from minute 180 to 300. Sixty points at 175 win ten minutes, which would
// last to 185 and so reach it. The turn's 120 are then added at once, 130 together, and the end
// stays at 305: 181 + 124, 304 + 1.
TEST_F(LiveEvents, TimeWonForABoostThatReachesItsNextTurnHasItFromTheFirst) {
  UserClientData user(_services->Room.Metadata());
  Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + 175 * Minute, "board+events");
  user.ActivateAll();
  const EventData& boost = user.GetEvent("mini_event_resource_boost");
  ASSERT_FALSE(boost.IsActive());
  user.GetCounter("pve_event_0_points").Add(60);
  for (const auto& [minute, left] : {std::pair(175, 130), {181, 124}, {304, 1}, {306, 0}}) {
    user.Time().CurrentTime.SetValue(Begin + minute * Minute);
    EXPECT_EQ(user.GetEvent("mini_event_resource_boost").GetRemainingTime(), left * Minute) << minute;
    EXPECT_EQ(boost.IsActive(), left > 0) << minute;
  }
  user.DeactivateAll();
}

// At 119 rolls the player is one short of getting boosts, so nothing is left at minute 230 though
// the turn lasts until 300. Winning ten minutes brings the turn's remaining 70 with them. The next
// roll, at 233, must not add the turn again: 67 + 10 still ends at 310.
TEST_F(LiveEvents, ABeginnerWhoWinsTimeInATurnIsGivenItsRestWithIt) {
  UserClientData user(_services->Room.Metadata());
  Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + 230 * Minute, "board+events");
  user.GetCounter("all_boosts_due").SetAmount(0);
  user.GetCounter("rolls_made").SetAmount(119);
  user.ActivateAll();
  const auto left = [&] { return user.GetEvent("mini_event_resource_boost").GetRemainingTime() / Minute; };
  EXPECT_EQ(left(), 0);
  user.GetCounter("pve_event_0_points").Add(60);
  EXPECT_EQ(left(), 70 + 10);
  user.Time().CurrentTime.SetValue(Begin + 233 * Minute);
  user.GetCounter("rolls_made").Add(1);
  EXPECT_EQ(left(), 67 + 10);
  user.DeactivateAll();
}

TEST_F(LiveEvents, ABeginnerMeetsTheTournamentLateAndWhoeverIsInItStaysInIt) {
  const auto isActiveAt = [](UserClientData& user, std::int64_t rolls) {
    user.DeactivateAll();
    user.GetCounter("all_boosts_due").SetAmount(0);
    user.GetCounter("rolls_made").SetAmount(rolls);
    user.ActivateAll();
    return user.GetEvent("tournament_event_0").IsActive();
  };
  UserClientData beginner(_services->Room.Metadata()), member(_services->Room.Metadata());
  Zendrik::LocalGame::SetUpNewPlayer(beginner, 1, Begin, "events_1");
  EXPECT_FALSE(isActiveAt(beginner, 149));
  EXPECT_TRUE(isActiveAt(beginner, 150));

  Zendrik::LocalGame::SetUpNewPlayer(member, 1, Begin, "board+events");
  member.ActivateAll();
  // Points make this player a member: 95 rolls are fewer than the 150 asked of a beginner, yet the
  // tournament stays, and so do the points.
  member.GetCounter("tournament_0_points").Add(50);
  EXPECT_TRUE(isActiveAt(member, 95));
  EXPECT_EQ(member.GetCounter("tournament_0_points").Amount(), 50);
  member.DeactivateAll();
  beginner.DeactivateAll();
}

TEST_F(LiveEvents, ABaseRushBeginsOnlyWhereItsFirstPrizeCanBeReached) {
  std::int64_t upgrades = 0;
  // The sum of the highest grades is the number of upgrades that the whole base can take. With
  // five left the event may begin and with four it may not, so the first prize takes five.
  for (const BuildingDescription& building : _services->Room.Metadata().Buildings) upgrades += building.MaxGradeIndex();
  for (const std::int64_t left : {5, 4, 0}) {
    UserClientData user(_services->Room.Metadata());
    Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + Minute, "board+events+base");
    user.GetCounter("buildings_upgraded").SetAmount(upgrades - left);
    user.ActivateAll();
    EXPECT_EQ(user.GetEvent("mini_event_base_rush").IsActive(), left == 5) << left;
    user.DeactivateAll();
  }
}

// The client's clock moves all the time, and the server's jumps from one message to the next.
TEST_F(LiveEvents, AJumpOverAnyStretchLeavesTheEventsAsTheMinutesDo) {
  // Takes a new player through a stretch in steps of the given size and returns what is left as
  // text, so that two walks can be compared entry by entry. With a step as long as the stretch the
  // loop runs once: that is the jump.
  const auto eventsAfter = [&](bool isAllWon, std::int64_t start, std::int64_t length, std::int64_t step) {
    UserClientData user(_services->Room.Metadata());
    Zendrik::LocalGame::SetUpNewPlayer(user, 1, Begin + start * Minute, "board+events+albums+base+heists");
    user.ActivateAll();
    user.GetCounter("buildings_upgraded").Add(7);
    // Up to a prize of time for a boost, or to the last prize, which ends another.
    if (user.GetEvent("pve_event_0").IsActive()) user.GetCounter("pve_event_0_points").Add(isAllWon ? 500 : 60);
    user.GetCounter("album_completed").SetAmount(isAllWon);
    if (user.GetEvent("tournament_event_0").IsActive()) user.GetCounter("tournament_0_points").Add(500);
    // Marked as seen where active, so that an event that ends and begins again on the way shows
    // whether both walks treat the mark alike.
    for (const auto& [description, event] : user.Events()) event.Seen.SetValue(event.IsActive());
    for (std::int64_t minute = step; minute <= length; minute += step) {
      user.Time().CurrentTime.SetValue(Begin + (start + minute) * Minute);
    }
    std::map<std::string, std::string> state;
    for (const auto& [description, event] : user.Events()) {
      state[description.Id()] =
          fmt::format("{} left, seen: {}", event.IsActive() ? event.GetRemainingTime() : 0, event.Seen.Value());
    }
    for (const char* id : {"supply", "supply_boost", "card_boom_cards", "album_fever_percent", "base_rush_next_prize",
                           "pve_event_0_points", "tournament_0_points"}) {
      state[id] = std::to_string(user.GetCounter(id).Amount());
    }
    state["quest"] = user.GetQuest("base_rush").WriteValue().ToString();
    user.DeactivateAll();
    return state;
  };
  for (const bool isAllWon : {false, true}) {
    // From 173, ten minutes won reach the boost's turn at 180; 295 lies between the end of a round
    // at 290 and the next at 300. The lengths are even, since steps of two would stop a minute
    // short of an odd one.
    for (const std::int64_t start : {3, 115, 173, 295, 357, 620, 655}) {
      for (const std::int64_t length : {6, 12, 70, 130, 420, 720}) {
        const auto stepped = eventsAfter(isAllWon, start, length, 2);
        const auto jumped = eventsAfter(isAllWon, start, length, length);
        for (const auto& [id, value] : stepped) {
          EXPECT_EQ(jumped.at(id), value) << id << ", " << length << " minutes from " << start << ", " << isAllWon;
        }
      }
    }
  }
}

// Ann's 10 points bring no entry and her 20 do, so reaching the first milestone is what makes one.
// Of the thirty places two belong to real players, and the server fills the other 28.
TEST_F(LiveEvents, PlayersShareARoomWithMadeUpPlayersAndArePaidOnceWhenItIsFinished) {
  Score(Ann(), 10);
  ASSERT_FALSE(EntryOf(Ann())) << "before the first milestone";
  Score(Ann(), 10);
  Score(Bob(), 5000);
  ASSERT_TRUE(EntryOf(Ann()) && EntryOf(Bob()));
  ASSERT_EQ(EntryOf(Ann())->Users.Count(), 30);
  EXPECT_EQ(EntryOf(Ann())->Users[0].UserInfo.PublicId.Value(), Bob().Id);
  EXPECT_EQ(EntryOf(Bob())->PlaceNumber.Value(), 0);
  EXPECT_EQ(PointsAt(*EntryOf(Ann()), EntryOf(Ann())->PlaceNumber.Value()), 20);

  const auto nameOfTheFirst = [&] { return EntryOf(Ann())->Users[0].UserInfo.Name.Value(); };
  Bob().Send(SetUserNameRequest("Bobby"));
  EXPECT_EQ(nameOfTheFirst(), "Bobby");
  Ann().Leave();
  Bob().Send(SetUserNameRequest("Robert"));
  Ann().Reconnect();
  EXPECT_EQ(nameOfTheFirst(), "Robert");

  const std::int64_t bestMadeUpPlayer = PointsAt(*EntryOf(Ann()), 1);
  GoTo(289);
  EXPECT_GT(PointsAt(*EntryOf(Ann()), 1), bestMadeUpPlayer);
  for (int place = 1; place < 30; ++place)
    EXPECT_GE(PointsAt(*EntryOf(Ann()), place - 1), PointsAt(*EntryOf(Ann()), place));
  EXPECT_FALSE(IsAccepted(Bob(), "complete_tournament_0", 289));

  GoTo(291);
  ASSERT_TRUE(EntryOf(Bob())->IsFinished.Value());
  // Taken before the first claim and compared after the second, so a prize paid twice would show
  // as 20,000.
  const std::int64_t before = SupplyOf(Bob());
  EXPECT_TRUE(Bob().Make("complete_tournament_0"));
  EXPECT_FALSE(EntryOf(Bob()));
  EXPECT_FALSE(IsAccepted(Bob(), "complete_tournament_0", 291));
  EXPECT_EQ(SupplyOf(Bob()) - before, 10'000);
  EXPECT_EQ(EntryOf(Ann())->Users[0].Points.Value(), 5000) << "the end of the round has zeroed his counter";

  // An unpaid entry keeps the next round waiting, which then counts all that was scored.
  GoTo(301);
  Score(Ann(), 70);
  EXPECT_TRUE(EntryOf(Ann())->IsFinished.Value());
  EXPECT_TRUE(Ann().Make("complete_tournament_0"));
  ASSERT_FALSE(EntryOf(Ann())->IsFinished.Value());
  EXPECT_EQ(PointsAt(*EntryOf(Ann()), EntryOf(Ann())->PlaceNumber.Value()), 70);
}

// Minute 2000 is in the seventh round. Ann's command carries minute 280, inside the first, and the
// server must still take it and count the 9000 with her 30 before it closes that round for her.
TEST_F(LiveEvents, ARoundEndsForOneWhoIsAwayAfterTheirSavedCommandsAndARestartOfTheServer) {
  Score(Ann(), 30);
  Score(Ann(), 12, "pve_event_0_points");
  Ann().Leave();
  GoTo(2000);
  // A raid of the last minutes, which the client had only saved.
  Ann().AtServer().State().GetCounter("tournament_0_points").Add(9000);
  ASSERT_TRUE(IsAccepted(Ann(), "empty", 280));
  StartServer();

  Score(Bob(), 30);
  ASSERT_TRUE(EntryOf(Bob()));
  EXPECT_FALSE(EntryOf(Bob())->IsFinished.Value()) << "in a room of his own";
  ASSERT_TRUE(EntryOf(Ann()));
  EXPECT_TRUE(EntryOf(Ann())->IsFinished.Value());
  EXPECT_EQ(PointsAt(*EntryOf(Ann()), 0), 9030);
  for (IUser* side : {&Ann().User(), &Ann().AtServer().State()}) {
    for (const char* id : {"tournament_event_0", "pve_event_0"}) {
      auto& event = Cast<ScheduleEventData>(side->GetEvent(id));
      EXPECT_TRUE(event.IsActive()) << id;
      EXPECT_EQ(event.Milestones.Index.Value(), 0) << id;
    }
    EXPECT_EQ(side->GetCounter("tournament_0_points").Amount() + side->GetCounter("pve_event_0_points").Amount(), 0);
  }
}

// The server's clock is at 295, past the end of the round, while the commands say minute 1 to 3.
// The claim is paid by the server's clock, but the player's events go by the player's time, where
// the round still runs; a second claim there must be refused.
TEST_F(LiveEvents, AClientWhoseClockStaysInARoundIsPaidForItOnce) {
  Score(Ann(), 30);
  GoTo(295);
  ASSERT_TRUE(IsAccepted(Ann(), "complete_tournament_0", 1));
  ASSERT_TRUE(Ann().AtServer().State().GetEvent("tournament_event_0").IsActive());
  EXPECT_TRUE(IsAccepted(Ann(), "empty", 2));
  GoTo(296);
  EXPECT_FALSE(IsAccepted(Ann(), "complete_tournament_0", 3));
}

}  // namespace
}  // namespace LocalServer
