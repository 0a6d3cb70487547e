#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <vector>

#include "LocalServer/Vault.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/Values/Places.h"

// What the local server has stored of its players. It only looks, so the game may be running.
namespace {

constexpr const char* Usage = R"(state FOLDER [PLACE]
The folder is the one that the game was given as --data. A place is a player, or something that they have:
  state /tmp/try player1/state/counters/supply
)";

std::vector<std::string> PlayersIn(const std::filesystem::path& folder) {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    if (file.path().extension() == ".player") names.push_back(file.path().stem());
  }
  std::ranges::sort(names);
  return names;
}

void Run(const std::filesystem::path& folder, std::string_view place) {
  const Engine::Files files(folder / "Services");
  std::vector<std::pair<std::string_view, Framework::IValue>> players;
  const std::vector<std::string> names = PlayersIn(files.Folder());
  for (const std::string& name : names) {
    const std::optional<std::string> file = LocalServer::Vault::Peek(files, name + ".player");
    if (!file) throw Framework::Error(fmt::format("What is stored of {} is damaged.", name));
    players.emplace_back(name, Framework::MessagePackDecoder::Decode(Framework::Bytes(file->begin(), file->end())));
  }
  const std::string found = ListPlaces(Framework::DictionaryValue(std::move(players)), place);
  if (found.empty()) throw Framework::Error("Nothing is stored there; what has its default never is.");
  fmt::print("{}", found);
}

}  // namespace

int main(int count, char** texts) {
  if (count < 2 || count > 3 || texts[1][0] == '-') {
    std::fputs(Usage, stderr);
    return 2;
  }
  try {
    Run(texts[1], count > 2 ? texts[2] : "");
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
