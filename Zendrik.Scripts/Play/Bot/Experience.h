#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Zendrik::Game {

// How often each thing has happened to a player. The habits name the things.
class Experience {
 public:
  void Add(std::string_view what) { ++_counts[std::string(what)]; }
  // It is missing until it happens.
  void Expect(std::string_view what) { _counts.try_emplace(std::string(what)); }
  int operator[](std::string_view what) const;

  std::vector<std::string> Missing() const;
  // A line for each.
  std::string ToString() const;

 private:
  std::map<std::string, int, std::less<>> _counts;
};

}  // namespace Zendrik::Game
