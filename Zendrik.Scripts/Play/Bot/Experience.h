#pragma once

#include <array>
#include <string>
#include <vector>

namespace Zendrik::Game {

// What can happen to a player on the board.
enum class Happening {
  Roll,
  RaisedBet,
  AutoRoll,
  Skip,
  BackKey,
  WildTapping,
  OutOfEnergy,
  Fight,
  LostFight,
  Boss,
  LeftWay,
  RightWay,
  NewLocation,
  AutomaticCard,
  CardYes,
  CardNo,
  CardStopped,
  CardLost,
  WildTappingOnCard,
  RestartInWalk,
  RestartInFight,
  RestartAtFork,
  RestartOnCard,
  RestartAnywhere,
  HudCompared,
  ServerCompared,
};

// How often each of them has.
class Experience {
 public:
  void Add(Happening what) { ++_counts[static_cast<std::size_t>(what)]; }
  int operator[](Happening what) const { return _counts[static_cast<std::size_t>(what)]; }

  // The names of those that never have.
  std::vector<std::string> Missing() const;
  // A line for each.
  std::string ToString() const;

 private:
  std::array<int, static_cast<std::size_t>(Happening::ServerCompared) + 1> _counts{};
};

}  // namespace Zendrik::Game
