#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Zendrik::Game {

// Counts what has happened to the bot, such as "Raid" or "LostFight".
class Experience {
 public:
  void Add(std::string_view what) { ++_counts[std::string(what)]; }
  // Missing returns this name until it has been added.
  void Expect(std::string_view what) { _counts.try_emplace(std::string(what)); }
  int operator[](std::string_view what) const;

  // Returns what was expected but has never happened.
  std::vector<std::string> Missing() const;
  std::string ToString() const;

 private:
  std::map<std::string, int, std::less<>> _counts;
};

}  // namespace Zendrik::Game
