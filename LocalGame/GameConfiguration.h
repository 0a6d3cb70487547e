#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

// The game's configuration: all its counters, tiles, rewards, prices and so on. Their authors write it as JSON in
// Content/Configuration/. The build compiles this into one file, and puts that file into the program.
namespace Zendrik::LocalGame {

// Returns the configuration as a compressed file. The server sends this file to clients, and they store it.
std::span<const std::uint8_t> ConfigurationFile();
std::int32_t ConfigurationVersion();

// Reads the configuration that is in this program. If a client and a server run in one program, as in tests, each of
// them needs a configuration of its own. Otherwise, the client would also react to the server's actions: each action
// raises an event of its description, which is a part of the configuration.
std::unique_ptr<Shared::Metadata> LoadConfiguration();

// Returns the version of a compressed configuration file. It is a checksum of the content, and always above 0. So it
// tells whether two configurations are the same, but not which one is newer. Throws if the file is too short to be one.
std::int32_t ConfigurationVersionOf(std::span<const std::uint8_t> file);
// Reads a compressed configuration file, as tools/CompileConfiguration.cpp writes it. Throws if the file is damaged.
std::unique_ptr<Shared::Metadata> ReadConfiguration(std::span<const std::uint8_t> file);

}  // namespace Zendrik::LocalGame
