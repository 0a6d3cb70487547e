#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Zendrik::Game {

// Deals the cards of a heist so that the third of its own kind comes with the last click, and no other kind gets three.
// What has been dealt outlasts a kill of the game.
class HeistCards {
 public:
  static constexpr int Match = 3;

  // Takes up what is stored, if that is of the same heist and can still come to its end.
  HeistCards(std::string heistId, std::vector<std::string> kinds, std::string winner, int clicks, int cells);

  const std::map<int, std::string>& OpenedCells() const { return _opened; }
  const std::string& Winner() const { return _winner; }
  bool IsComplete() const { return Count(_winner) >= Match; }

  // Of a closed cell, while it is not complete.
  const std::string& Open(int cell);
  // For a cell that has stayed closed: a kind of which the fewest are seen.
  const std::string& Reveal(int cell);

 private:
  int Count(const std::string& kind) const;
  int ClicksLeft() const { return _clicks - static_cast<int>(_opened.size()); }
  bool CanEnd(int cells) const;

  std::string _heistId;
  std::vector<std::string> _kinds;
  std::string _winner;
  int _clicks;
  std::map<int, std::string> _opened;
};

}  // namespace Zendrik::Game
