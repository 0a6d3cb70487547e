#pragma once

#include <compare>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

struct UserTournamentData : CompositeData {
  Child<UserInfoData> UserInfo{*this, "user"};
  LongData Points{*this, "points", MinLong, MaxLong};

  // Sorts players with more points to the front.
  std::weak_ordering operator<=>(const UserTournamentData& other) const {
    return other.Points.Value() <=> Points.Value();
  }
};

// Null if an update has removed the tournament, such as that of a season.
struct TournamentReferenceData : ReferenceData<TournamentDescription> {
  using ReferenceData::ReferenceData;
  bool TryReadValue(const Framework::IValue& raw) override {
    if (!ReferenceData::TryReadValue(raw)) SetItem(nullptr);
    return true;
  }
};

// A round of a tournament. The server keeps it until the player has got their prize.
struct TournamentData : CompositeData {
  TournamentReferenceData Description;
  // These say which round this is: the position that the event's schedule had reached when the player joined.
  LongData Cycle{*this, "cycle", 0, MaxLong};
  IntData Range{*this, "range", 0, MaxInt};
  StringData RoomId{*this, "room_id"};  // the player only competes with others in the same room
  // The player's place in the room: 0 is the first place. It is -1 until the server has written the places.
  IntData PlaceNumber{*this, "place_number", -1, 99, -1};
  ListData<UserTournamentData> Users{*this, "users", 100};  // everybody in the room, the best first
  BoolData IsFinished{*this, "finished"};

  explicit TournamentData(const Enum<TournamentDescription>& tournaments)
      : Description(*this, "description", tournaments) {}
};

// How often the player wins tournaments, in percent. This is not used.
struct TournamentWinRateData : CompositeData {
  IntData WinRate{*this, "win_rate", 0, 100, 50};
};

}  // namespace Zendrik::Shared
