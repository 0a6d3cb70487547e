// Tournaments: in each round, players and rivals, whom the server plays, compete for points in rooms of 30. Clients
// send no messages about tournaments. Instead, the server looks at a player's points after each of their messages:
//
//   1. With the first milestone that a player reaches, they join a room.
//   2. Each time the player has won points, the standings of everybody in the room are updated.
//   3. When the round is over, the player's place is final. Their client claims the prize by an action, and only then
//      can they join the next round.
//
// These words are used here:
//
//   event        the live event in the player's state, in which they reach milestones. It also tells when the round
//                ends.
//   room         the players who compete with each other in one round, with their points. The server stores it
//                (TournamentRoom).
//   leaderboard  what a player's client shows of the round: the standings, and the player's place (TournamentData)

#include <algorithm>
#include <cmath>

#include "LocalServer/Feature.h"
#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;
using Framework::Members;

constexpr std::size_t TournamentRoomSize = 30;
constexpr std::int64_t RivalsScoreEveryMs = 60'000;  // the rivals' points change once a minute
// In milliseconds. When a round ends, messages from its last moments may still be on their way. So for players who are
// online, the server waits this long until it shows them the final standings.
constexpr std::int64_t TournamentGraceMs = 3000;

// A player or rival (a made-up player) who competes in a room, and their points.
struct Contestant {
  std::int64_t PublicId = 0, Points = 0;
  bool IsFinished = false;  // whether the player has been shown the final standings

  static constexpr Members<&Contestant::PublicId, &Contestant::Points, &Contestant::IsFinished> DeclareFields{};
};

// The players who compete with each other in one round. If there are fewer than 30, rivals (made-up players) compete
// with them. Rivals aren't stored.
struct TournamentRoom {
  std::int64_t Number = 0;
  std::string Tournament;
  std::int64_t Opened = 0, End = 0;  // from when the first player joined to when the round is over
  std::vector<Contestant> Players;

  using Self = TournamentRoom;
  static constexpr Members<&Self::Number, &Self::Tournament, &Self::Opened, &Self::End, &Self::Players> DeclareFields{};
};

// All rooms, as the server stores them. A room is removed once all its players have been shown the final standings.
struct TournamentRooms {
  static constexpr const char* RecordName = "tournaments";
  std::int64_t Count = 0;  // of all rooms that there have ever been
  std::vector<TournamentRoom> Rooms;

  static constexpr Members<&TournamentRooms::Count, &TournamentRooms::Rooms> DeclareFields{};
};

// What the server stores about the rounds that a player has joined. This keeps them from joining the same round twice,
// even if their client's clock is wrong.
struct JoinedRounds {
  static constexpr const char* RecordName = "tournament_rounds";
  Framework::OrderedMap<std::string, std::int64_t> LastEnd;  // when the last round that they joined ends, by tournament

  static constexpr Members<&JoinedRounds::LastEnd> DeclareFields{};
};

// Returns the room whose standings this leaderboard shows. The leaderboard has the number of the room, as a text.
// Returns null if the room no longer exists.
template <class Rooms>
auto* RoomOf(Rooms& rooms, const TournamentData& leaderboard) {
  const auto room = std::ranges::find(rooms.Rooms, leaderboard.RoomId.Value().value_or(""),
                                      [](const TournamentRoom& known) { return std::to_string(known.Number); });
  return room == rooms.Rooms.end() ? nullptr : &*room;
}

// Returns what the room has about this player: their points. Returns null if the player doesn't compete in this room.
template <class Room>
auto* ContestantOf(Room& room, const Player& player) {
  const auto contestant = std::ranges::find(room.Players, player.PublicId(), &Contestant::PublicId);
  return contestant == room.Players.end() ? nullptr : &*contestant;
}

class Tournaments final : public Feature {
 public:
  explicit Tournaments(UserRoom& room) : Feature(room) {}

  void OnSignIn(Player& player) override { UpdateLeaderboards(player, /*latestEnd=*/Room.Now()); }
  void OnReconnect(Player& player) override { _reconnectedAt[player.PublicId()] = Room.Now(); }
  void OnLeave(Player& player) override { _reconnectedAt.erase(player.PublicId()); }

  // While the player takes part in a tournament, updates their leaderboard once a second.
  std::int64_t OnPlayerTick(Player& player) override {
    const bool takesPart = player.State().ReadOnly().Tournaments.Events.Count() > 0;
    if (!takesPart) return NeverTs;

    // When a round ends, some of the player's messages may still be on their way to the server, and win them points. So
    // only finish rounds that have ended at least three seconds ago. A client that has reconnected also gets three
    // seconds to send its messages.
    const std::int64_t someMomentsAgo = Room.Now() - TournamentGraceMs;
    const bool hasJustReconnected = _reconnectedAt[player.PublicId()] > someMomentsAgo;
    if (!hasJustReconnected) UpdateLeaderboards(player, /*latestEnd=*/someMomentsAgo);
    constexpr std::int64_t second = 1000;
    return Room.Now() + second;
  }

  // Called after each message of the player. The message may have won them points in a tournament, or claimed the prize
  // of a round.
  void AfterMessage(Player& player, const UserMessage&) override {
    for (const TournamentDescription& tournament : Room.Metadata().Tournaments) {
      // `event` has the player's milestones, and the times of the tournament's rounds.
      auto& event = Cast<TournamentEventData>(player.State().GetEvent(tournament.EventId));
      RemoveClaimedLeaderboard(player, tournament);
      JoinIfPossible(player, tournament, event);
      CopyPoints(player, tournament, event);
    }
  }

 private:
  // Lets the player join the round that is running, if they have reached its first milestone. A player can't join while
  // they still have the leaderboard of an earlier round, whose prize they haven't claimed.
  void JoinIfPossible(Player& player, const TournamentDescription& tournament, const TournamentEventData& event) {
    const bool hasLeaderboard = LeaderboardOf(player, tournament) != nullptr;
    if (!hasLeaderboard && HasReachedMilestone(event)) Join(player, tournament, /*round=*/event.Schedule.State());
  }

  // Returns whether the player has reached the first milestone of the round that is running. With it, they join the
  // round.
  static bool HasReachedMilestone(const TournamentEventData& event) {
    const auto nextMilestone = event.Milestones.Index.Value();  // 0 stands for the first one
    return event.IsActive() && nextMilestone > 0;
  }

  // Returns the leaderboard of this tournament that the player's client shows. Returns null if the player doesn't take
  // part.
  static TournamentData* LeaderboardOf(Player& player, const TournamentDescription& tournament) {
    for (const auto& [number, leaderboard] : player.State().ReadOnly().Tournaments) {
      if (leaderboard.Description.Value() == &tournament) return &leaderboard;
    }
    return nullptr;
  }

  // A player's leaderboards are numbered. Returns the first number whose prize the player hasn't claimed yet. For
  // example, 3 means that the prizes of the leaderboards 0 to 2 were claimed. The action that claims a prize raises
  // this number.
  static std::int64_t FirstUnclaimed(Player& player, const TournamentDescription& tournament) {
    return player.State().GetCounter(TournamentDescription::GetMinIndexCounter(tournament.Id())).Amount();
  }

  // Removes the leaderboard that the player has of this tournament if they have claimed its prize. Then they can join
  // the next round.
  static void RemoveClaimedLeaderboard(Player& player, const TournamentDescription& tournament) {
    auto& leaderboards = player.State().ReadOnly().Tournaments.Events;
    for (const auto& [key, leaderboard] : leaderboards) {
      const std::int64_t number = key;  // a copy, because Remove destroys the key together with the leaderboard
      const bool isOfTournament = leaderboard.Description.Value() == &tournament;
      // Each leaderboard has a number. FirstUnclaimed is the lowest number whose prize hasn't been claimed yet.
      const bool isClaimed = isOfTournament && number < FirstUnclaimed(player, tournament);
      if (isClaimed) {
        leaderboards.Remove(number);
        return;
      }
    }
  }

  // Lets the player take part in this round: adds them to a room, where the server keeps their points, and gives them a
  // leaderboard, which their client shows. Does nothing if they have joined the round before.
  void Join(Player& player, const TournamentDescription& tournament, const ScheduleState& round) {
    // Each round is known by the time at which it ends.
    const std::int64_t end = round.RangeState.NextTs;
    const std::int64_t* const lastJoined = player.Peek<JoinedRounds>().LastEnd.Find(tournament.Id());
    const bool hasJoinedBefore = lastJoined && *lastJoined >= end;
    if (hasJoinedBefore) return;
    player.Record<JoinedRounds>().LastEnd.Set(tournament.Id(), end);

    // If this opens a new room, its rivals (made-up players) begin to win points when the player joins. The player's
    // clock shows when this was, but it may be ahead of the server's.
    const std::int64_t joinedAt = std::min(player.State().Time().Now(), Room.Now());
    TournamentRoom& room = FindOrOpenRoom(tournament, end, joinedAt);
    // Begin with fewer points than a player can have. So AfterMessage, which calls CopyPoints next, finds that the
    // player has more, and shows the new standings to everybody in the room.
    constexpr std::int64_t lessThanAnybody = -1;
    room.Players.push_back({.PublicId = player.PublicId(), .Points = lessThanAnybody});
    AddLeaderboard(player, tournament, round, room);
  }

  // Adds the leaderboard of this round to the player's state. WriteStandings fills it with the contestants.
  static void AddLeaderboard(Player& player, const TournamentDescription& tournament, const ScheduleState& round,
                             const TournamentRoom& room) {
    // The new leaderboard gets the next number, ServerIndex. To be safe, the number is never below FirstUnclaimed:
    // otherwise, the prize would count as claimed already.
    auto& leaderboards = player.State().ReadOnly().Tournaments;
    const std::int64_t number = std::max(leaderboards.ServerIndex.Value(), FirstUnclaimed(player, tournament));
    leaderboards.ServerIndex.SetValue(number + 1);

    TournamentData& leaderboard = leaderboards.Events.Add(number);
    leaderboard.Description.SetValue(&tournament);
    // Cycle and Range together say which round of the tournament this is.
    leaderboard.Cycle.SetValue(round.Cycle);
    leaderboard.Range.SetValue(round.RangeState.Index);
    leaderboard.RoomId.SetValue(std::to_string(room.Number));
  }

  // Returns a room of this round that isn't full. If there is none, opens a new room. `end` is when the round ends. All
  // rooms of a tournament with the same end belong to the same round.
  TournamentRoom& FindOrOpenRoom(const TournamentDescription& tournament, std::int64_t end, std::int64_t now) {
    TournamentRooms& all = Room.Record<TournamentRooms>();
    const auto canBeJoined = [&](const TournamentRoom& room) {
      return room.Tournament == tournament.Id() && room.End == end && room.Players.size() < TournamentRoomSize;
    };
    const auto found = std::ranges::find_if(all.Rooms, canBeJoined);
    if (found != all.Rooms.end()) return *found;

    ++all.Count;
    return all.Rooms.emplace_back(
        TournamentRoom{.Number = all.Count, .Tournament = tournament.Id(), .Opened = now, .End = end, .Players = {}});
  }

  // Copies the player's points from their state to their room, where they count. This is done after each message,
  // because the points in the player's state are set back to 0 when the round ends. If the round is over, finishes the
  // round instead.
  void CopyPoints(Player& player, const TournamentDescription& tournament, TournamentEventData& event) {
    TournamentData* const leaderboard = LeaderboardOf(player, tournament);
    const bool takesPart = leaderboard && !leaderboard->IsFinished.Value();
    if (!takesPart) return;

    const TournamentRoom* const room = RoomOf(Room.Peek<TournamentRooms>(), *leaderboard);
    const Contestant* const contestant = room ? ContestantOf(*room, player) : nullptr;
    const bool isRoomLost = !contestant;  // the server may have lost the file with the rooms
    if (isRoomLost || player.State().Time().Now() >= room->End) {
      Finish(player, *leaderboard);
      return;
    }

    // New points only count while the tournament is open, which `event` says.
    const std::int64_t points = player.State().GetCounter(tournament.PointsCounter).Amount();
    const bool hasWonPoints = points > contestant->Points;
    if (event.IsActive() && hasWonPoints) SetPoints(player, *leaderboard, points);
  }

  // Writes the player's points into their room, and shows the new standings to everybody there.
  void SetPoints(Player& player, const TournamentData& leaderboard, std::int64_t points) {
    TournamentRoom& room = *RoomOf(Room.Record<TournamentRooms>(), leaderboard);
    ContestantOf(room, player)->Points = points;
    ShowStandingsToAll(room, *leaderboard.Description.Value());
  }

  // Shows the room's new standings to those of its players who are online. The others see them at their next sign-in.
  void ShowStandingsToAll(const TournamentRoom& room, const TournamentDescription& tournament) {
    for (Player* const player : Room.Online()) {
      const Contestant* const contestant = ContestantOf(room, *player);
      const bool isCompeting = contestant && !contestant->IsFinished;  // IsFinished: has seen the final standings
      if (!isCompeting) continue;
      TournamentData* const leaderboard = LeaderboardOf(*player, tournament);
      if (leaderboard) WriteStandings(*player, *leaderboard, room, Room.Now());
    }
  }

  // Updates the player's leaderboards, which their client shows. While a round is running, the rivals (made-up players)
  // win points. Finishes the rounds that have ended by `latestEnd`. This time is a few seconds ago if messages that win
  // the player points may still be on their way. Otherwise it is the present time.
  void UpdateLeaderboards(Player& player, std::int64_t latestEnd) {
    for (const auto& [number, leaderboard] : player.State().ReadOnly().Tournaments) {
      if (leaderboard.IsFinished.Value()) continue;
      const TournamentRoom* const room = RoomOf(Room.Peek<TournamentRooms>(), leaderboard);
      const bool isRunning = room && room->End > latestEnd;  // a room that no longer exists is over, too
      if (isRunning) {
        WriteStandings(player, leaderboard, *room, Room.Now());
      } else {
        Finish(player, leaderboard);
      }
    }
  }

  // Finishes a round for the player: their leaderboard shows the final standings, and they can claim their prize.
  void Finish(Player& player, TournamentData& leaderboard) {
    leaderboard.IsFinished.SetValue(true);  // lets the client claim the prize
    TournamentRooms& all = Room.Record<TournamentRooms>();
    TournamentRoom* const room = RoomOf(all, leaderboard);
    if (!room) return;  // without the room, the leaderboard stays as it was shown last
    WriteStandings(player, leaderboard, *room, /*time=*/room->End);

    // The server needs a room only until all players there have been shown the final standings.
    if (Contestant* const contestant = ContestantOf(*room, player)) contestant->IsFinished = true;
    std::erase_if(all.Rooms, [](const TournamentRoom& known) {
      return std::ranges::all_of(known.Players, &Contestant::IsFinished);
    });
  }

  // Returns everybody in the room with their points at this time, the best first.
  std::vector<Contestant> Standings(const TournamentRoom& room, std::int64_t time) const {
    std::vector<Contestant> standings = room.Players;
    AddRivals(standings, room, time);
    std::ranges::stable_sort(standings, std::greater(), &Contestant::Points);
    return standings;
  }

  // Fills the standings up to 30 contestants with rivals, who are made-up players. Each of them begins with some
  // points, and wins more at a pace of their own. All this is random, but always the same for a room.
  void AddRivals(std::vector<Contestant>& standings, const TournamentRoom& room, std::int64_t time) const {
    std::mt19937_64 luck = Room.Luck("tournament", room.Number, room.End);
    std::vector<std::int64_t> rivals;
    for (const Rival& rival : Rivals()) rivals.push_back(rival.PublicId);
    while (standings.size() < TournamentRoomSize && !rivals.empty()) {
      const auto drawn = rivals.begin() + static_cast<std::ptrdiff_t>(luck() % rivals.size());
      const double pointsAtStart = 20 * std::pow(12, DrawFraction(luck));  // from 20 to 240; low ones are more frequent
      const double pointsPerHour = 5 * std::pow(50, DrawFraction(luck));   // from 5 to 250
      const double points = pointsAtStart + pointsPerHour * HoursPlayed(room, time);
      const std::int64_t fullTens = static_cast<std::int64_t>(points / 10) * 10;  // 27 points count as 20
      standings.push_back({.PublicId = *drawn, .Points = fullTens});
      rivals.erase(drawn);
    }
  }

  // Returns for how many hours the rivals (made-up players) in this room have won points at this time. They begin when
  // the room is opened, and stop when the round ends. Only whole minutes count.
  static double HoursPlayed(const TournamentRoom& room, std::int64_t time) {
    const std::int64_t elapsed = std::clamp(time, room.Opened, room.End) - room.Opened;
    const std::int64_t countedTime = elapsed - elapsed % RivalsScoreEveryMs;
    return static_cast<double>(countedTime) / 3'600'000;
  }

  // Draws a number from 0 to 1. A double has room for 53 of the 64 bits that luck gives.
  static double DrawFraction(std::mt19937_64& luck) {
    return static_cast<double>(luck() >> 11) / static_cast<double>(1ull << 53);
  }

  // Writes the room's standings at this time into the player's leaderboard, which their client shows. Changes nothing
  // if the standings are the same as before, so that the client isn't sent them again.
  void WriteStandings(const Player& player, TournamentData& leaderboard, const TournamentRoom& room,
                      std::int64_t time) {
    const std::vector<Contestant> standings = Standings(room, time);
    if (AreShown(standings, leaderboard)) return;

    // Write a row for each contestant, and note the place of the player themselves.
    leaderboard.Users.Clear();
    int place = 0;
    for (const Contestant& contestant : standings) {
      UserTournamentData& row = leaderboard.Users.Add();
      Room.TryWriteCard(contestant.PublicId, row.UserInfo);
      row.Points.SetValue(contestant.Points);
      if (contestant.PublicId == player.PublicId()) leaderboard.PlaceNumber.SetValue(place);
      ++place;
    }
  }

  // Returns whether the leaderboard already shows these contestants with the same points.
  static bool AreShown(const std::vector<Contestant>& standings, const TournamentData& leaderboard) {
    std::vector<Contestant> shown;
    for (const UserTournamentData& row : leaderboard.Users) {
      shown.push_back({.PublicId = row.UserInfo.PublicId.Value(), .Points = row.Points.Value()});
    }
    return std::ranges::equal(standings, shown, [](const Contestant& one, const Contestant& other) {
      return one.PublicId == other.PublicId && one.Points == other.Points;
    });
  }

  std::map<std::int64_t, std::int64_t> _reconnectedAt;  // when each player who is online has last reconnected, by id
};

const Joins<Tournaments> services;

}  // namespace
}  // namespace LocalServer
