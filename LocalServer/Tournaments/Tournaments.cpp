// Tournaments have no message. A player joins a room with the first milestone of the event; the server copies their
// points, fills the room with rivals, and finishes it when the round is over. The entry stays until its prize is paid,
// and only then does the player join the next round.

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
constexpr std::int64_t RivalsScoreEveryMs = 60'000;
// For the commands that are on their way at the end of a round, or after a cut line.
constexpr std::int64_t TournamentGraceMs = 3000;

struct Contestant {
  std::int64_t PublicId = 0, Points = 0;
  bool IsFinished = false;

  static constexpr Members<&Contestant::PublicId, &Contestant::Points, &Contestant::IsFinished> DeclareFields{};
};

struct TournamentRoom {
  std::int64_t Number = 0;
  std::string Tournament;
  std::int64_t Opened = 0, End = 0;
  std::vector<Contestant> Players;

  using Self = TournamentRoom;
  static constexpr Members<&Self::Number, &Self::Tournament, &Self::Opened, &Self::End, &Self::Players> DeclareFields{};
};

// A room goes when all of its players have been told its end.
struct TournamentRooms {
  static constexpr const char* RecordName = "tournaments";
  std::int64_t Count = 0;
  std::vector<TournamentRoom> Rooms;

  static constexpr Members<&TournamentRooms::Count, &TournamentRooms::Rooms> DeclareFields{};
};

// Nobody joins a round twice, whatever time their messages name.
struct JoinedRounds {
  static constexpr const char* RecordName = "tournament_rounds";
  Framework::OrderedMap<std::string, std::int64_t> LastEnd;  // by tournament

  static constexpr Members<&JoinedRounds::LastEnd> DeclareFields{};
};

template <class Rooms>
auto* RoomOf(Rooms& rooms, const TournamentData& entry) {
  const auto room = std::ranges::find(rooms.Rooms, entry.RoomId.Value().value_or(""),
                                      [](const TournamentRoom& known) { return std::to_string(known.Number); });
  return room == rooms.Rooms.end() ? nullptr : &*room;
}

template <class Room>
auto* SeatOf(Room& room, const Player& player) {
  const auto seat = std::ranges::find(room.Players, player.PublicId(), &Contestant::PublicId);
  return seat == room.Players.end() ? nullptr : &*seat;
}

class Tournaments final : public Feature {
 public:
  explicit Tournaments(UserRoom& room) : Feature(room) {}

  void OnSignIn(Player& player) override { CatchUp(player, Room.Now()); }
  void OnReconnect(Player& player) override { _reconnected[player.PublicId()] = Room.Now(); }
  void OnLeave(Player& player) override { _reconnected.erase(player.PublicId()); }
  std::int64_t OnPlayerTick(Player& player) override {
    if (player.State().ReadOnly().Tournaments.Events.Count() == 0) return NeverTs;
    const std::int64_t now = Room.Now() - TournamentGraceMs;
    if (_reconnected[player.PublicId()] <= now) CatchUp(player, now);
    return Room.Now() + 1000;
  }

  void AfterMessage(Player& player, const UserMessage&) override {
    for (const TournamentDescription& tournament : Room.Metadata().Tournaments) {
      auto& event = Cast<TournamentEventData>(player.State().GetEvent(tournament.EventId));
      RemovePaidEntry(player, tournament);
      if (!EntryOf(player, tournament) && event.IsActive() && event.Milestones.Index.Value() > 0) {
        Join(player, tournament, event.Schedule.State());
      }
      if (TournamentData* const entry = EntryOf(player, tournament); entry && !entry->IsFinished.Value()) {
        CopyPoints(player, *entry, event);
      }
    }
  }

 private:
  static TournamentData* EntryOf(Player& player, const TournamentDescription& tournament) {
    for (const auto& [index, entry] : player.State().ReadOnly().Tournaments) {
      if (entry.Description.Value() == &tournament) return &entry;
    }
    return nullptr;
  }

  static std::int64_t FirstUnpaid(Player& player, const TournamentDescription& tournament) {
    return player.State().GetCounter(TournamentDescription::GetMinIndexCounter(tournament.Id())).Amount();
  }

  static void RemovePaidEntry(Player& player, const TournamentDescription& tournament) {
    auto& entries = player.State().ReadOnly().Tournaments.Events;
    for (const auto& [index, entry] : entries) {
      if (entry.Description.Value() != &tournament || index >= FirstUnpaid(player, tournament)) continue;
      entries.Remove(std::int64_t{index});
      return;
    }
  }

  void Join(Player& player, const TournamentDescription& tournament, const ScheduleState& round) {
    const std::int64_t end = round.RangeState.NextTs;
    const std::int64_t* const lastEnd = player.Peek<JoinedRounds>().LastEnd.Find(tournament.Id());
    if (lastEnd && *lastEnd >= end) return;
    player.Record<JoinedRounds>().LastEnd.Set(tournament.Id(), end);

    TournamentRooms& all = Room.Record<TournamentRooms>();
    auto room = std::ranges::find_if(all.Rooms, [&](const TournamentRoom& known) {
      return known.Tournament == tournament.Id() && known.End == end && known.Players.size() < TournamentRoomSize;
    });
    if (room == all.Rooms.end()) {
      room = all.Rooms.insert(
          room, {++all.Count, tournament.Id(), std::min(player.State().Time().Now(), Room.Now()), end, {}});
    }
    room->Players.push_back({.PublicId = player.PublicId(), .Points = -1});

    auto& entries = player.State().ReadOnly().Tournaments;
    const std::int64_t key = std::max(entries.ServerIndex.Value(), FirstUnpaid(player, tournament));
    TournamentData& entry = entries.Events.Add(key);
    entry.Description.SetValue(&tournament);
    entry.Cycle.SetValue(round.Cycle);
    entry.Range.SetValue(round.RangeState.Index);
    entry.RoomId.SetValue(std::to_string(room->Number));
    entries.ServerIndex.SetValue(key + 1);
  }

  // After each message, for the end of the round zeroes the counter.
  void CopyPoints(Player& player, TournamentData& entry, TournamentEventData& event) {
    const TournamentRoom* const room = RoomOf(Room.Peek<TournamentRooms>(), entry);
    const Contestant* const seat = room ? SeatOf(*room, player) : nullptr;
    if (!seat || player.State().Time().Now() >= room->End) return Finish(player, entry);
    const TournamentDescription& tournament = *entry.Description.Value();
    const std::int64_t points = player.State().GetCounter(tournament.PointsCounter).Amount();
    if (!event.IsActive() || points <= seat->Points) return;

    TournamentRoom& changed = *RoomOf(Room.Record<TournamentRooms>(), entry);
    SeatOf(changed, player)->Points = points;
    // Who is away hears of it when they come back.
    for (Player* const member : Room.Online()) {
      const Contestant* const theirSeat = SeatOf(changed, *member);
      TournamentData* const theirs = theirSeat && !theirSeat->IsFinished ? EntryOf(*member, tournament) : nullptr;
      if (theirs) WriteStandings(*member, *theirs, changed, Room.Now());
    }
  }

  void CatchUp(Player& player, std::int64_t now) {
    for (const auto& [index, entry] : player.State().ReadOnly().Tournaments) {
      if (entry.IsFinished.Value()) continue;
      const TournamentRoom* const room = RoomOf(Room.Peek<TournamentRooms>(), entry);
      (room && now < room->End) ? WriteStandings(player, entry, *room, Room.Now()) : Finish(player, entry);
    }
  }

  void Finish(Player& player, TournamentData& entry) {
    entry.IsFinished.SetValue(true);
    TournamentRooms& all = Room.Record<TournamentRooms>();
    TournamentRoom* const room = RoomOf(all, entry);
    if (!room) return;
    WriteStandings(player, entry, *room, room->End);
    if (Contestant* const seat = SeatOf(*room, player)) seat->IsFinished = true;
    std::erase_if(all.Rooms, [](const TournamentRoom& known) {
      return std::ranges::all_of(known.Players, &Contestant::IsFinished);
    });
  }

  // The players, and rivals for the seats that are left: each has a start and a pace of their own.
  std::vector<Contestant> Standings(const TournamentRoom& room, std::int64_t time) const {
    std::mt19937_64 luck = Room.Luck("tournament", room.Number, room.End);
    const auto share = [&] { return static_cast<double>(luck() >> 11) / static_cast<double>(1ull << 53); };
    const std::int64_t elapsed = std::clamp(time, room.Opened, room.End) - room.Opened;
    const double hours = static_cast<double>(elapsed - elapsed % RivalsScoreEveryMs) / 3'600'000;

    std::vector<Contestant> standings = room.Players;
    std::vector<std::int64_t> cast;
    for (const Rival& rival : Rivals()) cast.push_back(rival.PublicId);
    while (standings.size() < TournamentRoomSize && !cast.empty()) {
      const auto drawn = cast.begin() + static_cast<std::ptrdiff_t>(luck() % cast.size());
      const double start = 20 * std::pow(12, share()), perHour = 5 * std::pow(50, share());
      standings.push_back(
          {.PublicId = *drawn, .Points = static_cast<std::int64_t>((start + perHour * hours) / 10) * 10});
      cast.erase(drawn);
    }
    std::ranges::stable_sort(standings, std::greater(), &Contestant::Points);
    return standings;
  }

  void WriteStandings(const Player& player, TournamentData& entry, const TournamentRoom& room, std::int64_t time) {
    const std::vector<Contestant> standings = Standings(room, time);
    std::vector<Contestant> written;
    for (const UserTournamentData& row : entry.Users)
      written.push_back({row.UserInfo.PublicId.Value(), row.Points.Value()});
    const auto score = [](const Contestant& contestant) { return std::pair(contestant.PublicId, contestant.Points); };
    if (std::ranges::equal(standings, written, {}, score, score)) return;
    entry.Users.Clear();
    for (int place = 0; const Contestant& contestant : standings) {
      UserTournamentData& row = entry.Users.Add();
      Room.TryWriteCard(contestant.PublicId, row.UserInfo);
      row.Points.SetValue(contestant.Points);
      if (contestant.PublicId == player.PublicId()) entry.PlaceNumber.SetValue(place);
      ++place;
    }
  }

  std::map<std::int64_t, std::int64_t> _reconnected;  // by public id
};

const Joins<Tournaments> services;

}  // namespace
}  // namespace LocalServer
