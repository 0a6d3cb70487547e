#include "LocalGame/GameConfiguration.h"

#include <cstring>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

namespace Zendrik::LocalGame {

std::span<const std::uint8_t> ConfigurationFile() {
  static constexpr std::uint8_t File[] = {
#include "LocalGame/Configuration.inc"
  };
  return File;
}

std::int32_t ConfigurationVersion() {
  return ConfigurationVersionOf(ConfigurationFile());
}

std::unique_ptr<Shared::Metadata> LoadConfiguration() {
  return ReadConfiguration(ConfigurationFile());
}

// The version only has to tell whether two configurations differ, so it is made from the checksum.
std::int32_t ConfigurationVersionOf(std::span<const std::uint8_t> file) {
  // A GZip file ends with the checksum of its content and the length of its content, with 4 bytes each.
  constexpr std::size_t trailerLength = 8;
  if (file.size() < trailerLength) throw Framework::FormatError("The configuration is not a GZip file");
  std::uint32_t checksum;
  std::memcpy(&checksum, file.last(trailerLength).data(), sizeof checksum);

  constexpr std::uint32_t highestVersion = 999'999'999;
  return static_cast<std::int32_t>(checksum % highestVersion + 1);
}

std::unique_ptr<Shared::Metadata> ReadConfiguration(std::span<const std::uint8_t> file) {
  auto metadata = std::make_unique<Shared::Metadata>(ConfigurationVersionOf(file));
  Framework::GZipSource source(file);
  Framework::BinaryReadStream stream(source);
  if (!Shared::Serialization::TryDeserialize(stream, *metadata)) {
    throw Framework::FormatError("The configuration can't be read");
  }
  return metadata;
}

}  // namespace Zendrik::LocalGame
