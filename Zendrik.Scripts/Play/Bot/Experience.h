#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Zendrik::Game {

// Counts what has happened to the bot, such as "Raid" or "LostFight". The habits choose these names.
class Experience {
 public:
  void Add(std::string_view what) { ++_counts[std::string(what)]; }
  // Says that something should happen to the bot some day, such as "Raid". Missing returns it until it has happened.
  void Expect(std::string_view what) { _counts.try_emplace(std::string(what)); }
  // Returns how often something has happened to the bot, such as "Raid".
  int operator[](std::string_view what) const;

  // Returns what was expected but has never happened.
  std::vector<std::string> Missing() const;
  // Returns a text with a line for each thing that has happened, and how often it has.
  std::string ToString() const;

 private:
  std::map<std::string, int, std::less<>> _counts;
};

}  // namespace Zendrik::Game
