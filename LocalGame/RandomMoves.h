#pragma once

#include <cstdint>
#include <random>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::LocalGame {

// Chooses what a player might do next on the board: roll, step, take a fork, play a card, close the boss screen, change
// the bet, go to another path. For tests and benchmarks:
//
//   RandomMoves moves(seed);
//   if (const ActionDescription* action = moves.Choose(user)) action->Make(user);
//
// It remembers nothing of the player, and reads nothing that changes with time unless the chosen action does: a second
// state that only makes the actions stays the same, bit for bit.
class RandomMoves {
 public:
  enum class Bets { Lowest, Any };

  explicit RandomMoves(std::uint64_t seed, Bets bets = Bets::Any) : _random(seed), _bets(bets) {}

  // An action that will succeed now. Null when the player is out of energy: let time pass.
  const Shared::ActionDescription* Choose(Shared::IUser& user);

 private:
  const Shared::ActionDescription& PlayCard(Shared::IUser& user, const Shared::ChanceCardData& card);
  const Shared::ActionDescription* ChangePath(Shared::IUser& user);
  const Shared::ActionDescription* Roll(Shared::IUser& user);
  std::size_t Below(std::size_t count) { return _random() % count; }
  bool OneIn(std::size_t count) { return Below(count) == 0; }

  std::mt19937_64 _random;
  Bets _bets;
  bool _lastPickLoses = false;  // afterwards the card looks like a new one
};

}  // namespace Zendrik::LocalGame
