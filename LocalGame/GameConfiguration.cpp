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
  // A GZip file ends with the checksum of its content, then its length.
  std::uint32_t checksum;
  std::memcpy(&checksum, ConfigurationFile().last(8).data(), sizeof checksum);
  return static_cast<std::int32_t>(checksum % 999'999'999 + 1);
}

std::unique_ptr<Shared::Metadata> LoadConfiguration() {
  auto metadata = std::make_unique<Shared::Metadata>(ConfigurationVersion());
  Framework::GZipSource source(ConfigurationFile());
  Framework::BinaryReadStream stream(source);
  if (!Shared::Serialization::TryDeserialize(stream, *metadata)) {
    throw Framework::FormatError("The built-in configuration can't be read");
  }
  return metadata;
}

}  // namespace Zendrik::LocalGame
