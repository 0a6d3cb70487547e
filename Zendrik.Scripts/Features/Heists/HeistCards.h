#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Zendrik::Game {

// The cards of a heist. The player opens cells, finds a card in each, and wins as soon as three cards are of the same
// kind.
//
// The rules have decided beforehand which kind wins, and after how many clicks. So no cards lie in the closed cells.
// Each card is chosen when its cell is opened, in such a way that the last click opens the third card of the winning
// kind.
//
// The open cards are stored, so they are still open if the game is closed in the middle of a heist.
class HeistCards {
 public:
  static constexpr int Match = 3;  // how many cards of the same kind win

  // Goes on with the cards that are stored for this heist, if there are any and enough clicks are left to win.
  HeistCards(std::string heistId, std::vector<std::string> kinds, std::string winner, int clicks, int cells);

  const std::map<int, std::string>& OpenedCells() const { return _opened; }
  const std::string& Winner() const { return _winner; }
  bool IsComplete() const { return Count(_winner) >= Match; }

  // Returns the kind of the card. The cell must be closed, and IsComplete must be false.
  const std::string& Open(int cell);
  // Opens a closed cell after the heist has been won, to show the player what else there was.
  const std::string& Reveal(int cell);

 private:
  // Returns how many cards of this kind are open.
  int Count(const std::string& kind) const;
  int ClicksLeft() const { return _clicks - static_cast<int>(_opened.size()); }
  static int MostClicks(std::size_t kinds);
  std::string ChooseKind() const;
  bool CanBeWon(int cells) const;
  void Store() const;

  std::string _heistId;
  std::vector<std::string> _kinds;
  std::string _winner;
  int _clicks;                         // how many cells the player has to open until the heist is won
  std::map<int, std::string> _opened;  // the kinds of the open cards, by their cells
};

}  // namespace Zendrik::Game
