#pragma once

#include <compare>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

struct UserTournamentData : CompositeData {
  Child<UserInfoData> UserInfo{*this, "user"};
  LongData Points{*this, "points", MinLong, MaxLong};

  // The one with more points comes first.
  std::weak_ordering operator<=>(const UserTournamentData& other) const {
    return other.Points.Value() <=> Points.Value();
  }
};

// A tournament that the player takes part in.
struct TournamentData : CompositeData {
  ReferenceData<TournamentDescription> Description;
  LongData Cycle{*this, "cycle", 0, MaxLong};
  IntData Range{*this, "range", 0, MaxInt};
  StringData RoomId{*this, "room_id"};
  IntData PlaceNumber{*this, "place_number", -1, 99, -1};  // -1 without a place
  ListData<UserTournamentData> Users{*this, "users", 100};
  BoolData IsFinished{*this, "finished"};

  explicit TournamentData(const Enum<TournamentDescription>& tournaments)
      : Description(*this, "description", tournaments) {}
};

// How often the player wins, in percent.
struct TournamentWinRateData : CompositeData {
  IntData WinRate{*this, "win_rate", 0, 100, 50};
};

}  // namespace Zendrik::Shared
