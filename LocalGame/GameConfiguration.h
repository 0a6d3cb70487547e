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

// If a client and a server run in one program, as in tests, each of them needs a configuration of its own. Otherwise,
// the client would also react to the server's actions, which raise events of their descriptions.
std::unique_ptr<Shared::Metadata> LoadConfiguration();

// The version is a checksum, always above 0: it tells whether configurations differ, but not which one is newer.
std::int32_t ConfigurationVersionOf(std::span<const std::uint8_t> file);
// Reads a file that tools/CompileConfiguration.cpp has written. Throws if it is damaged.
std::unique_ptr<Shared::Metadata> ReadConfiguration(std::span<const std::uint8_t> file);

}  // namespace Zendrik::LocalGame
