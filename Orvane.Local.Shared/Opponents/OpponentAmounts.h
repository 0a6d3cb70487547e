#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// The position of an opponent in its collection of the configuration, as counters that select one hold it.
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

// A counter of the raid's target; 0 when the server hasn't told it.
struct RaidUserCounterAmount final : WholeAmount {
  std::string Counter;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<RaidUserCounterAmount> fields);
};

}  // namespace Zendrik::Shared
