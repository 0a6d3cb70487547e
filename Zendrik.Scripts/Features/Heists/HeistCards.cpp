#include "Zendrik.Scripts/Features/Heists/HeistCards.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Engine/Geometry/Random.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"

namespace Zendrik::Game {
namespace {

constexpr std::string_view OpenedCellsKey = "opened_cells", HeistIdKey = "opened_cells_heist";

// {"3": "small"}, beside the id of the heist.
std::map<int, std::string> ReadStoredCells(const std::string& heistId) try {
  const PlayerPrefsWrapper preferences;
  if (preferences.GetString(HeistIdKey, heistId) != heistId) return {};
  const auto stored = nlohmann::json::parse(preferences.GetString(OpenedCellsKey));
  std::map<int, std::string> opened;
  for (const auto& [cell, kind] : stored.items()) opened.emplace(std::stoi(cell), kind);
  return opened;
} catch (const std::exception&) {
  return {};  // there are none, or none that can be read
}

const std::string& AnyOf(const std::vector<std::string>& kinds) {
  return kinds[Engine::Random::Range(0, static_cast<int>(kinds.size()))];
}

}  // namespace

HeistCards::HeistCards(std::string heistId, std::vector<std::string> kinds, std::string winner, int clicks, int cells)
    : _heistId(std::move(heistId)),
      _kinds(std::move(kinds)),
      _winner(std::move(winner)),
      _clicks(std::clamp(clicks, Match, (Match - 1) * static_cast<int>(_kinds.size()) + 1)) {
  _opened = ReadStoredCells(_heistId);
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
    nlohmann::json stored = nlohmann::json::object();
    for (const auto& [index, card] : _opened) stored[std::to_string(index)] = card;
    preferences.SetString(OpenedCellsKey, stored.dump());
    preferences.SetString(HeistIdKey, _heistId);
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
