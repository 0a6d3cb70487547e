#pragma once

#include <cstdint>
#include <random>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::LocalGame {

// Plays the game by itself, for tests and benchmarks. It chooses what a player might do next on the board: roll, make a
// step, take a way at a fork, play a card, close the screen of a boss, change the bet, or go to another path.
//
//   RandomMoves moves(seed);
//   if (const ActionDescription* action = moves.Choose(user)) action->Make(user);
//
// Choose itself leaves the player's state as it is. So a test can make the same actions on a copy of the state, such as
// the server's, and compare the two: they must stay the same to the last bit.
class RandomMoves {
 public:
  enum class Bets { Lowest, Any };  // whether it also raises the bet

  explicit RandomMoves(std::uint64_t seed, Bets bets = Bets::Any) : _random(seed), _bets(bets) {}

  // Returns null if the player has no energy left: then let some time pass, so that the energy recovers.
  const Shared::ActionDescription* Choose(Shared::IUser& user);

 private:
  const Shared::ActionDescription& PlayCard(Shared::IUser& user, const Shared::ChanceCardData& card);
  const Shared::ActionDescription* ChangePath(Shared::IUser& user);
  const Shared::ActionDescription* Roll(Shared::IUser& user);
  std::size_t DrawBelow(std::size_t count) { return _random() % count; }
  bool OneIn(std::size_t count) { return DrawBelow(count) == 0; }

  std::mt19937_64 _random;
  Bets _bets;
  // Whether the last pick has lost all prizes of a card. The card doesn't tell: its number of picks is 0 again.
  bool _lastPickLoses = false;
};

}  // namespace Zendrik::LocalGame
