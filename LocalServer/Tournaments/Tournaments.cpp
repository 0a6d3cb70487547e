// Tournaments: in each round, players and made-up players compete for points in rooms of 30. Clients send no messages
// about tournaments. Instead, the server looks at a player's points after each of their messages:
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
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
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
constexpr std::int64_t MadeUpPlayersScoreEveryMs = 60'000;
constexpr std::int64_t TournamentGraceMs = 3000;  // for messages that are still on their way when a round ends

// A player or made-up player who competes in a room.
struct Contestant {
  std::int64_t PublicId = 0, Points = 0;
  bool IsFinished = false;  // whether the player has been shown the final standings

  static constexpr Members<&Contestant::PublicId, &Contestant::Points, &Contestant::IsFinished> DeclareFields{};
};

// If there are fewer than 30 players, made-up players compete with them. Made-up players aren't stored.
struct TournamentRoom {
  std::int64_t Number = 0;
  std::string Tournament;
  std::int64_t Opened = 0, End = 0;  // from when the first player joined to when the round is over
  std::vector<Contestant> Players;

  using Self = TournamentRoom;
  static constexpr Members<&Self::Number, &Self::Tournament, &Self::Opened, &Self::End, &Self::Players> DeclareFields{};
};

// A room is removed once all its players have been shown the final standings.
struct TournamentRooms {
  static constexpr const char* RecordName = "tournaments";
  std::int64_t Count = 0;  // of all rooms that there have ever been
  std::vector<TournamentRoom> Rooms;

  static constexpr Members<&TournamentRooms::Count, &TournamentRooms::Rooms> DeclareFields{};
};

// Stored for each player, to keep them from joining the same round twice, even if their client's clock is wrong.
struct JoinedRounds {
  static constexpr const char* RecordName = "tournament_rounds";
  Framework::OrderedMap<std::string, std::int64_t> LastEnd;  // when the last round that they joined ends, by tournament

  static constexpr Members<&JoinedRounds::LastEnd> DeclareFields{};
};

template <class Rooms>
auto* RoomOf(Rooms& rooms, const TournamentData& leaderboard) {
  const auto room = std::ranges::find(rooms.Rooms, leaderboard.RoomId.Value().value_or(""),
                                      [](const TournamentRoom& known) { return std::to_string(known.Number); });
  return room == rooms.Rooms.end() ? nullptr : &*room;
}

template <class Room>
auto* ContestantOf(Room& room, const Player& player) {
  const auto contestant = std::ranges::find(room.Players, player.PublicId(), &Contestant::PublicId);
  return contestant == room.Players.end() ? nullptr : &*contestant;
}

class Tournaments final : public Feature {
 public:
  explicit Tournaments(UserRoom& room) : Feature(room) {}

  void OnSignIn(Player& player) override {
    LeaveRemovedTournaments(player);
    UpdateLeaderboards(player, /*latestEnd=*/Room.Now());
  }
  void OnReconnect(Player& player) override { _reconnectedAt[player.PublicId()] = Room.Now(); }
  void OnLeave(Player& player) override { _reconnectedAt.erase(player.PublicId()); }

  std::int64_t OnPlayerTick(Player& player) override {
    const bool takesPart = AllLeaderboardsOf(player).Events.Count() > 0;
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

  // The message may have won the player points in a tournament, or claimed the prize of a round. In each round, the
  // players compete in rooms of 30.
  void AfterMessage(Player& player, const UserMessage&) override {
    for (const TournamentDescription& tournament : Room.Metadata().Tournaments) {
      // `event` has the player's milestones, and the times of the tournament's rounds.
      auto& event = Cast<TournamentEventData>(player.State().GetEvent(tournament.EventId));
      RemoveClaimedLeaderboard(player, tournament);
      JoinIfPossible(player, tournament, event);
      CopyPointsToRoom(player, tournament, event);
    }
  }

 private:
  // A player who still has the leaderboard of an earlier round must claim its prize before they can join the next one.
  void JoinIfPossible(Player& player, const TournamentDescription& tournament, const TournamentEventData& event) {
    const bool hasLeaderboard = LeaderboardOf(player, tournament) != nullptr;
    if (!hasLeaderboard && HasReachedMilestone(event)) Join(player, tournament, /*round=*/event.Schedule.State());
  }

  static bool HasReachedMilestone(const TournamentEventData& event) {
    const auto nextMilestone = event.Milestones.Index.Value();  // 0 stands for the first one
    return event.IsActive() && nextMilestone > 0;
  }

  // The player's client only reads this part of the player's state, and the server writes it.
  static ServerEventsData<TournamentData>& AllLeaderboardsOf(const Player& player) {
    return player.State().ReadOnly().Tournaments;
  }

  static TournamentData* LeaderboardOf(Player& player, const TournamentDescription& tournament) {
    for (const auto& [number, leaderboard] : AllLeaderboardsOf(player)) {
      if (leaderboard.Description.Value() == &tournament) return &leaderboard;
    }
    return nullptr;
  }

  // A player's leaderboards are numbered, and 3 means that the prizes of the leaderboards 0 to 2 were claimed. The
  // action that claims a prize raises this number.
  static std::int64_t FirstUnclaimed(Player& player, const TournamentDescription& tournament) {
    return player.State().GetCounter(TournamentDescription::GetMinIndexCounter(tournament.Id())).Amount();
  }

  // A player has at most one leaderboard of each tournament. Once its prize is claimed, it has to go, so that the
  // player can join the next round. A player's leaderboards are numbered, and those below FirstUnclaimed are claimed.
  static void RemoveClaimedLeaderboard(Player& player, const TournamentDescription& tournament) {
    auto& leaderboards = AllLeaderboardsOf(player).Events;
    for (const auto& [key, leaderboard] : leaderboards) {
      const std::int64_t number = key;  // a copy, because Remove destroys the key together with the leaderboard
      const bool isOfTournament = leaderboard.Description.Value() == &tournament;
      const bool isClaimed = isOfTournament && number < FirstUnclaimed(player, tournament);
      if (isClaimed) {
        leaderboards.Remove(number);
        return;
      }
    }
  }

  // If an update has removed a tournament, nobody can claim its prizes any more.
  void LeaveRemovedTournaments(Player& player) {
    auto& leaderboards = AllLeaderboardsOf(player).Events;
    for (const auto& [number, leaderboard] : leaderboards) {
      if (leaderboard.Description.Value()) continue;
      Finish(player, leaderboard);  // the room waits for this before it is removed
      leaderboards.Remove(number);
    }
  }

  // The server keeps the player's points in a room, and the player's client shows a leaderboard.
  void Join(Player& player, const TournamentDescription& tournament, const ScheduleState& round) {
    // Each round is known by the time at which it ends.
    const std::int64_t end = round.RangeState.NextTs;
    const std::int64_t* const lastJoined = player.Peek<JoinedRounds>().LastEnd.Find(tournament.Id());
    const bool hasJoinedBefore = lastJoined && *lastJoined >= end;
    if (hasJoinedBefore) return;
    player.Record<JoinedRounds>().LastEnd.Set(tournament.Id(), end);

    // If this opens a new room, its made-up players begin to win points when the player joins. The player's message may
    // come late, so their own clock shows when this was. But it may also be ahead of the server's.
    const std::int64_t joinedAt = std::min(player.State().Time().Now(), Room.Now());
    TournamentRoom& tournamentRoom = FindOrOpenRoom(tournament, end, joinedAt);
    // Begin with fewer points than a player can have. So AfterMessage, which calls CopyPointsToRoom next, finds that
    // the player has more, and shows the new standings to everybody in the room.
    constexpr std::int64_t lessThanAnybody = -1;
    tournamentRoom.Players.push_back({.PublicId = player.PublicId(), .Points = lessThanAnybody});
    AddLeaderboard(player, tournament, round, tournamentRoom);
  }

  // WriteStandings fills the leaderboard with the contestants.
  static void AddLeaderboard(Player& player, const TournamentDescription& tournament, const ScheduleState& round,
                             const TournamentRoom& tournamentRoom) {
    // Each leaderboard gets the next number, ServerIndex. But the prizes of all numbers below FirstUnclaimed count as
    // claimed. Usually, ServerIndex isn't below it, but a developer may have set FirstUnclaimed to a higher number.
    auto& leaderboards = AllLeaderboardsOf(player);
    const std::int64_t number = std::max(leaderboards.ServerIndex.Value(), FirstUnclaimed(player, tournament));
    leaderboards.ServerIndex.SetValue(number + 1);

    TournamentData& leaderboard = leaderboards.Events.Add(number);
    leaderboard.Description.SetValue(&tournament);
    // Cycle and Range together say which round of the tournament this is.
    leaderboard.Cycle.SetValue(round.Cycle);
    leaderboard.Range.SetValue(round.RangeState.Index);
    leaderboard.RoomId.SetValue(std::to_string(tournamentRoom.Number));
  }

  // All rooms of a tournament with the same end belong to the same round.
  TournamentRoom& FindOrOpenRoom(const TournamentDescription& tournament, std::int64_t end, std::int64_t now) {
    TournamentRooms& all = Room.Record<TournamentRooms>();
    const auto canBeJoined = [&](const TournamentRoom& tournamentRoom) {
      return tournamentRoom.Tournament == tournament.Id() && tournamentRoom.End == end &&
             tournamentRoom.Players.size() < TournamentRoomSize;
    };
    const auto found = std::ranges::find_if(all.Rooms, canBeJoined);
    if (found != all.Rooms.end()) return *found;

    ++all.Count;
    return all.Rooms.emplace_back(
        TournamentRoom{.Number = all.Count, .Tournament = tournament.Id(), .Opened = now, .End = end, .Players = {}});
  }

  // The points are copied to the room after each message, because those in the player's state are set back to 0 when
  // the round ends.
  void CopyPointsToRoom(Player& player, const TournamentDescription& tournament, TournamentEventData& event) {
    TournamentData* const leaderboard = LeaderboardOf(player, tournament);
    const bool takesPart = leaderboard && !leaderboard->IsFinished.Value();
    if (!takesPart) return;

    const TournamentRoom* const tournamentRoom = RoomOf(Room.Peek<TournamentRooms>(), *leaderboard);
    const Contestant* const contestant = tournamentRoom ? ContestantOf(*tournamentRoom, player) : nullptr;
    const bool isRoomLost = !contestant;  // the server may have lost the file with the rooms
    if (isRoomLost || player.State().Time().Now() >= tournamentRoom->End) {
      Finish(player, *leaderboard);
      return;
    }

    const std::int64_t points = player.State().GetCounter(tournament.PointsCounter).Amount();
    const bool hasWonPoints = points > contestant->Points;
    if (event.IsActive() && hasWonPoints) SetPoints(player, *leaderboard, points);
  }

  void SetPoints(Player& player, const TournamentData& leaderboard, std::int64_t points) {
    TournamentRoom& tournamentRoom = *RoomOf(Room.Record<TournamentRooms>(), leaderboard);
    ContestantOf(tournamentRoom, player)->Points = points;
    ShowStandingsToAll(tournamentRoom, *leaderboard.Description.Value());
  }

  // `Room` has all players of the server. Those who are offline see the standings at their next sign-in.
  void ShowStandingsToAll(const TournamentRoom& tournamentRoom, const TournamentDescription& tournament) {
    for (Player* const player : Room.Online()) {
      const Contestant* const contestant = ContestantOf(tournamentRoom, *player);
      const bool isCompeting = contestant && !contestant->IsFinished;  // IsFinished: has seen the final standings
      if (!isCompeting) continue;
      TournamentData* const leaderboard = LeaderboardOf(*player, tournament);
      if (leaderboard) WriteStandings(*player, *leaderboard, tournamentRoom, Room.Now());
    }
  }

  // Made-up players win points as the time passes, so the standings change. Only rounds that have ended by `latestEnd`
  // are finished. This is a few seconds ago if messages that win the player points may still be on their way.
  void UpdateLeaderboards(Player& player, std::int64_t latestEnd) {
    for (const auto& [number, leaderboard] : AllLeaderboardsOf(player)) {
      if (leaderboard.IsFinished.Value()) continue;
      // `Room` is the whole server. It stores the tournaments' rooms, in each of which 30 people compete.
      const TournamentRoom* const tournamentRoom = RoomOf(Room.Peek<TournamentRooms>(), leaderboard);
      // A room that no longer exists is over, too.
      const bool isRunning = tournamentRoom && tournamentRoom->End > latestEnd;
      if (isRunning) {
        WriteStandings(player, leaderboard, *tournamentRoom, Room.Now());
      } else {
        Finish(player, leaderboard);
      }
    }
  }

  // From now on, the player's leaderboard shows the final standings of the round.
  void Finish(Player& player, TournamentData& leaderboard) {
    leaderboard.IsFinished.SetValue(true);  // lets the client claim the prize
    TournamentRooms& all = Room.Record<TournamentRooms>();
    TournamentRoom* const tournamentRoom = RoomOf(all, leaderboard);
    if (!tournamentRoom) return;  // without the room, the leaderboard stays as it was shown last
    WriteStandings(player, leaderboard, *tournamentRoom, /*time=*/tournamentRoom->End);

    // The server needs a room only until all players there have been shown the final standings.
    if (Contestant* const contestant = ContestantOf(*tournamentRoom, player)) contestant->IsFinished = true;
    std::erase_if(all.Rooms, [](const TournamentRoom& known) {
      return std::ranges::all_of(known.Players, &Contestant::IsFinished);
    });
  }

  std::vector<Contestant> Standings(const TournamentRoom& tournamentRoom, std::int64_t time) const {
    std::vector<Contestant> standings = tournamentRoom.Players;
    AddMadeUpPlayers(standings, tournamentRoom, time);
    std::ranges::stable_sort(standings, std::greater(), &Contestant::Points);
    return standings;
  }

  // How made-up players win points is random, but always the same for a room.
  void AddMadeUpPlayers(std::vector<Contestant>& standings, const TournamentRoom& tournamentRoom,
                        std::int64_t time) const {
    std::mt19937_64 luck = Room.Luck("tournament", tournamentRoom.Number, tournamentRoom.End);
    std::vector<std::int64_t> people;
    for (const MadeUpPlayer& person : MadeUpPlayers()) people.push_back(person.PublicId);
    while (standings.size() < TournamentRoomSize && !people.empty()) {
      const auto drawn = people.begin() + static_cast<std::ptrdiff_t>(luck() % people.size());
      const double pointsAtStart = 20 * std::pow(12, DrawFraction(luck));  // from 20 to 240; low ones are more frequent
      const double pointsPerHour = 5 * std::pow(50, DrawFraction(luck));   // from 5 to 250
      const double points = pointsAtStart + pointsPerHour * HoursPlayed(tournamentRoom, time);
      const std::int64_t fullTens = static_cast<std::int64_t>(points / 10) * 10;  // 27 points count as 20
      standings.push_back({.PublicId = *drawn, .Points = fullTens});
      people.erase(drawn);
    }
  }

  // Made-up players win points from when the room is opened until the round ends. Only whole minutes count.
  static double HoursPlayed(const TournamentRoom& tournamentRoom, std::int64_t time) {
    const std::int64_t elapsed = std::clamp(time, tournamentRoom.Opened, tournamentRoom.End) - tournamentRoom.Opened;
    const std::int64_t countedTime = elapsed - elapsed % MadeUpPlayersScoreEveryMs;
    return static_cast<double>(countedTime) / 3'600'000;
  }

  // A double has room for 53 of the 64 bits that luck gives.
  static double DrawFraction(std::mt19937_64& luck) {
    return static_cast<double>(luck() >> 11) / static_cast<double>(1ull << 53);
  }

  // If the standings are the same as before, nothing is written, because that would count as a change.
  void WriteStandings(const Player& player, TournamentData& leaderboard, const TournamentRoom& tournamentRoom,
                      std::int64_t time) {
    const std::vector<Contestant> standings = Standings(tournamentRoom, time);
    if (AreShown(standings, leaderboard)) return;

    leaderboard.Users.Clear();
    int place = 0;
    for (const Contestant& contestant : standings) {
      UserTournamentData& row = leaderboard.Users.Add();
      Room.TryWriteUserInfo(contestant.PublicId, row.UserInfo);
      row.Points.SetValue(contestant.Points);
      if (contestant.PublicId == player.PublicId()) leaderboard.PlaceNumber.SetValue(place);
      ++place;
    }
  }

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
