// Makes the game's configuration file from authored JSON; a name that ends in .gz gives the compressed form, in which
// the file is sent.
#include <cstdio>
#include <exception>
#include <fstream>
#include <iterator>
#include <string>

#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"

int main(int count, char** arguments) {
  if (count != 3) {
    std::fputs("usage: compile-configuration CONFIGURATION.json OUTPUT[.gz]\n", stderr);
    return 2;
  }
  try {
    std::ifstream input(arguments[1], std::ios::binary);
    if (!input) throw std::runtime_error("cannot be read");
    const std::string json(std::istreambuf_iterator<char>(input), {});
    auto body = Zendrik::Shared::Serialization::CompileJson<Zendrik::Shared::Metadata>(json);

    const std::string name = arguments[2];
    if (name.ends_with(".gz")) body = Framework::CompressGZip(body);
    std::ofstream output(name, std::ios::binary);
    output.write(reinterpret_cast<const char*>(body.data()), static_cast<std::streamsize>(body.size()));
    if (!output.flush()) throw std::runtime_error(name + " cannot be written");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s: %s\n", arguments[1], error.what());
    return 1;
  }
}
