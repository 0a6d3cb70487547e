#include "Zendrik.Scripts/Features/Heists/HeistCards.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Engine/Geometry/Random.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"

namespace Zendrik::Game {
namespace {

constexpr std::string_view OpenedCellsKey = "opened_cells", HeistIdKey = "opened_cells_heist";

// Reads the cells that were opened before the game was closed, such as {"3": "small"}.
std::map<int, std::string> ReadStoredCells(const std::string& heistId) try {
  const PlayerPrefsWrapper preferences;
  // Older versions of the game stored the cells without an id.
  const std::string storedHeistId = preferences.GetString(HeistIdKey, /*defaultValue=*/heistId);
  if (storedHeistId != heistId) return {};

  const auto stored = nlohmann::json::parse(preferences.GetString(OpenedCellsKey));
  std::map<int, std::string> opened;
  for (const auto& [cell, kind] : stored.items()) opened.emplace(std::stoi(cell), kind);
  return opened;
} catch (const std::exception&) {
  return {};  // nothing is stored, or it can't be read
}

const std::string& AnyOf(const std::vector<std::string>& kinds) {
  return kinds[Engine::Random::Range(0, static_cast<int>(kinds.size()))];
}

}  // namespace

// Returns how many clicks it takes at most until three cards of the same kind are open. For example, if there are 4
// kinds, 8 clicks can open two cards of each kind. The ninth click then opens the third card of a kind.
int HeistCards::MostClicks(std::size_t kinds) {
  const int cardsWithoutMatch = (Match - 1) * static_cast<int>(kinds);
  return cardsWithoutMatch + 1;
}

// The player opens cells, finds a card in each, and wins with three cards of the same kind. The rules have decided
// beforehand which kind this is (`winner`), and after how many clicks it happens. Goes on with a heist whose open cells
// were stored, or begins a new one.
HeistCards::HeistCards(std::string heistId, std::vector<std::string> kinds, std::string winner, int clicks, int cells)
    : _heistId(std::move(heistId)),
      _kinds(std::move(kinds)),
      _winner(std::move(winner)),
      _clicks(std::clamp(clicks, Match, MostClicks(_kinds.size()))) {  // three of a kind can't come earlier or later
  _opened = ReadStoredCells(_heistId);
  if (!CanBeWon(cells)) _opened.clear();  // what was stored doesn't fit this heist, so begin with all cells closed
}

// `_opened` has the cells that were open when the game was closed in the middle of the heist. An update may have
// changed the cells or the kinds of cards since then. So this checks whether the player can still win with the kind
// that the rules have chosen (_winner), within the clicks that are left.
bool HeistCards::CanBeWon(int cells) const {
  for (const auto& [cell, kind] : _opened) {
    const bool isOnScreen = cell >= 0 && cell < cells;
    const bool isKnownKind = std::ranges::count(_kinds, kind) > 0;
    const bool hasAlreadyWon = Count(kind) >= Match;  // such a heist is over, so it can't go on
    if (!isOnScreen || !isKnownKind || hasAlreadyWon) return false;
  }
  const int missingCards = Match - Count(_winner);
  return ClicksLeft() >= missingCards;
}

int HeistCards::Count(const std::string& kind) const {
  return static_cast<int>(std::ranges::count(_opened, kind, [](const auto& cell) { return cell.second; }));
}

const std::string& HeistCards::Open(int cell) {
  const auto opened = _opened.emplace(cell, ChooseKind()).first;
  Store();
  return opened->second;
}

// Chooses the kind of the next card, in such a way that the last click opens the third card of the winning kind.
std::string HeistCards::ChooseKind() const {
  const int missingCards = Match - Count(_winner);
  if (ClicksLeft() <= missingCards) return _winner;

  // A third card of another kind would end the heist.
  std::vector<std::string> candidates = _kinds;
  std::erase_if(candidates, [this](const std::string& kind) { return Count(kind) >= Match - 1; });
  return AnyOf(candidates);
}

// If the game is closed in the middle of the heist, the open cells are still open at the next start.
void HeistCards::Store() const {
  PlayerPrefsWrapper preferences;
  if (IsComplete()) {
    preferences.DeleteKey(OpenedCellsKey);
  } else {
    nlohmann::json stored = nlohmann::json::object();
    for (const auto& [index, card] : _opened) stored[std::to_string(index)] = card;
    preferences.SetString(OpenedCellsKey, stored.dump());
    preferences.SetString(HeistIdKey, _heistId);
  }
  preferences.Save();
}

// Called after the heist has been won, for the cells that are still closed. Their cards are of the kinds that have come
// least often.
const std::string& HeistCards::Reveal(int cell) {
  const std::string& rarest = std::ranges::min(_kinds, {}, [this](const std::string& kind) { return Count(kind); });
  const int fewest = Count(rarest);
  std::vector<std::string> candidates = _kinds;
  std::erase_if(candidates, [&](const std::string& kind) { return Count(kind) > fewest; });
  return _opened.emplace(cell, AnyOf(candidates)).first->second;
}

}  // namespace Zendrik::Game
