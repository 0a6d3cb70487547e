#include "Zendrik.Scripts/Features/Heists/HeistCards.h"

#include <algorithm>

#include "Engine/Geometry/Random.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"

namespace Zendrik::Game {
namespace {

constexpr std::string_view OpenedCellsKey = "opened_cells";

struct StoredCell {
  int Index = 0;
  std::string Kind;
  static constexpr Framework::Members<&StoredCell::Index, &StoredCell::Kind> DeclareFields{};
};

struct StoredCells {
  std::string Heist;
  std::vector<StoredCell> Cells;
  static constexpr Framework::Members<&StoredCells::Heist, &StoredCells::Cells> DeclareFields{};
};

const std::string& AnyOf(const std::vector<std::string>& kinds) {
  return kinds[Engine::Random::Range(0, static_cast<int>(kinds.size()))];
}

}  // namespace

HeistCards::HeistCards(std::string heistId, std::vector<std::string> kinds, std::string winner, int clicks, int cells)
    : _heistId(std::move(heistId)),
      _kinds(std::move(kinds)),
      _winner(std::move(winner)),
      _clicks(std::clamp(clicks, Match, (Match - 1) * static_cast<int>(_kinds.size()) + 1)) {
  const auto stored = PlayerPrefsWrapper().GetObject<StoredCells>(OpenedCellsKey);
  if (!stored || stored->Heist != _heistId) return;
  for (const StoredCell& cell : stored->Cells) _opened.emplace(cell.Index, cell.Kind);
  if (!CanEnd(cells)) _opened.clear();
}

bool HeistCards::CanEnd(int cells) const {
  for (const auto& [cell, kind] : _opened) {
    if (cell < 0 || cell >= cells || std::ranges::count(_kinds, kind) == 0 || Count(kind) >= Match) return false;
  }
  return ClicksLeft() >= Match - Count(_winner);
}

int HeistCards::Count(const std::string& kind) const {
  return static_cast<int>(std::ranges::count(_opened, kind, [](const auto& cell) { return cell.second; }));
}

const std::string& HeistCards::Open(int cell) {
  std::vector<std::string> candidates = _kinds;
  std::erase_if(candidates, [this](const std::string& kind) { return Count(kind) >= Match - 1; });
  const bool isForced = ClicksLeft() <= Match - Count(_winner);
  const std::string& kind = _opened.emplace(cell, isForced ? _winner : AnyOf(candidates)).first->second;

  PlayerPrefsWrapper preferences;
  if (IsComplete()) {
    preferences.DeleteKey(OpenedCellsKey);
  } else {
    StoredCells stored{_heistId, {}};
    for (const auto& [index, card] : _opened) stored.Cells.push_back({index, card});
    preferences.SetObject(OpenedCellsKey, stored);
  }
  preferences.Save();
  return kind;
}

const std::string& HeistCards::Reveal(int cell) {
  const int fewest = Count(std::ranges::min(_kinds, {}, [this](const std::string& kind) { return Count(kind); }));
  std::vector<std::string> candidates = _kinds;
  std::erase_if(candidates, [&](const std::string& kind) { return Count(kind) > fewest; });
  return _opened.emplace(cell, AnyOf(candidates)).first->second;
}

}  // namespace Zendrik::Game
