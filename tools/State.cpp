#include <fmt/format.h>

#include <vector>

#include "Engine/Application/CommandLine.h"
#include "LocalServer/Vault.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/Values/Places.h"

// Prints what the local server has stored about its players. It only reads the files, so the game may be running.
namespace {

constexpr const char* Usage = R"(state FOLDER [PLACE]
The folder is the one that the game was given as --data. A place is a player, or something that they have:
  state ~/try player1/state/counters/supply
)";

// Prints all values at `place`, such as "player1/state/counters", and below it. If `place` is empty, prints all that is
// stored.
void Run(const std::filesystem::path& folder, std::string_view place) {
  const Engine::Files files(folder / "Services");
  const std::set<std::string> names = LocalServer::Vault::PeekNames(files, ".player");
  std::vector<std::pair<std::string_view, Framework::IValue>> players;
  for (const std::string& file : names) {
    const std::optional<std::string> content = LocalServer::Vault::Peek(files, file);
    if (!content) throw Framework::Error(fmt::format("{} is damaged.", file));
    const Framework::Bytes bytes(content->begin(), content->end());
    players.emplace_back(std::string_view(file).substr(0, file.find('.')),
                         Framework::MessagePackDecoder::Decode(bytes));
  }

  const std::string found = ListPlaces(Framework::DictionaryValue(std::move(players)), place);
  if (found.empty())
    throw Framework::Error("Nothing is stored there. Values that are still the default ones are never stored.");
  fmt::print("{}", found);
}

}  // namespace

int main(int count, char** texts) {
  if (count < 2 || count > 3 || texts[1][0] == '-') return Engine::ExplainUsage(Usage, count, texts);
  try {
    Run(texts[1], count > 2 ? texts[2] : "");
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
