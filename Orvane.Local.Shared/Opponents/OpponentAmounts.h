#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The configuration can choose the next opponent by setting a counter, such as "raid_opponent_selector", to this index.
struct OpponentIndexAmount : WholeAmount {
  std::string Index;  // the opponent's id

  void CollectInfluences(IUser&, Influences&) const override {}
  static void DeclareFields(Fields<OpponentIndexAmount> fields);
};

struct PvpOpponentIndexAmount final : OpponentIndexAmount {
  std::int64_t GetLong(IUser& user) const override;
};

struct RaidOpponentIndexAmount final : OpponentIndexAmount {
  std::int64_t GetLong(IUser& user) const override;
};

struct HeistOpponentIndexAmount final : OpponentIndexAmount {
  std::int64_t GetLong(IUser& user) const override;
};

// The amount of a counter of the player whose base is raided. It is 0 if the server hasn't sent this counter.
struct RaidUserCounterAmount final : WholeAmount {
  std::string Counter;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RaidUserCounterAmount> fields);
};

}  // namespace Zendrik::Shared
