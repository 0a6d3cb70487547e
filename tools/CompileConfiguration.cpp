// Checks the configuration that the game's authors have written as JSON, and compiles it into the one file that the
// game reads. The name of the output decides on its form:
//
//   NAME.gz    compressed, as the server sends it
//   NAME.inc   the compressed file as a list of numbers, which a C++ program can include
//   NAME       not compressed
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cstdio>
#include <exception>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "LocalGame/TrialGames.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationIds.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"

using namespace Zendrik::Shared::Serialization;

namespace {

ConfigurationSource ReadSource(const std::string& name) {
  std::ifstream input(name, std::ios::binary);
  if (!input) throw std::runtime_error(name + " cannot be read");
  return {name, std::string(std::istreambuf_iterator<char>(input), {})};
}

void WriteOutput(const std::string& name, Framework::Bytes body) {
  const bool isIncluded = name.ends_with(".inc");
  if (isIncluded || name.ends_with(".gz")) body = Framework::CompressGZip(body);

  std::ofstream output(name, std::ios::binary);
  if (isIncluded) {
    output << fmt::format("{}\n", fmt::join(body, ","));
  } else {
    output.write(reinterpret_cast<const char*>(body.data()), static_cast<std::streamsize>(body.size()));
  }
  if (!output.flush()) throw std::runtime_error(name + " cannot be written");
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) {
    std::fputs("usage: compile-configuration SOURCE.json... OUTPUT[.gz|.inc]\n", stderr);
    return 2;
  }
  try {
    std::vector<ConfigurationSource> sources;
    for (int i = 1; i < count - 1; ++i) sources.push_back(ReadSource(arguments[i]));

    Framework::Bytes compiled = CompileJson<Zendrik::Shared::Metadata>(JoinSources(sources));
    CheckIds(sources, compiled);  // throws if something refers to an id that doesn't exist
    Zendrik::LocalGame::PlayTrialGames(sources, compiled);
    WriteOutput(arguments[count - 1], std::move(compiled));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: the configuration is broken:\n%s\n", error.what());
    return 1;
  }
}
