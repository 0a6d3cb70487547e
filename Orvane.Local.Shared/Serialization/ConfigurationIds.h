#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"

namespace Zendrik::Shared::Serialization {

// A misspelt id compiles, and would throw only when a player presses the button. This throws a FormatError with a line
// for each in what the sources were compiled to: its source, its place and what it should be an id of. It also throws
// for a new field of which it isn't told what it names.
void CheckIds(const std::vector<ConfigurationSource>& sources, std::span<const std::uint8_t> compiled);

}  // namespace Zendrik::Shared::Serialization
