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

std::int32_t ConfigurationVersionOf(std::span<const std::uint8_t> file) {
  // A GZip file ends with the checksum of its content, then its length.
  std::uint32_t checksum;
  if (file.size() < 8) throw Framework::FormatError("The configuration is no GZip file");
  std::memcpy(&checksum, file.last(8).data(), sizeof checksum);
  return static_cast<std::int32_t>(checksum % 999'999'999 + 1);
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
