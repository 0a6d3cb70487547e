#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

// Content/Configuration/, as the build has compiled it into the program.
namespace Zendrik::LocalGame {

// Compressed, as it is sent and cached.
std::span<const std::uint8_t> ConfigurationFile();
std::int32_t ConfigurationVersion();

// A client and a server in one program each load their own, for the client listens to its actions.
std::unique_ptr<Shared::Metadata> LoadConfiguration();

// Of another such file, as tools/CompileConfiguration.cpp writes it; both throw for what is none. The version is a
// checksum of the content: above 0, and in no order.
std::int32_t ConfigurationVersionOf(std::span<const std::uint8_t> file);
std::unique_ptr<Shared::Metadata> ReadConfiguration(std::span<const std::uint8_t> file);

}  // namespace Zendrik::LocalGame
