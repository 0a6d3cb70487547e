#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"

namespace Zendrik::LocalGame {

// Plays by a new configuration for some years of its players' time, which takes a fraction of a second. This finds
// mistakes with which the game would fail or nobody could go on, such as a fight that has no end. A new player plays,
// and one with all features open.
//
// Throws a FormatError that names the first mistake with its entry and file. `compiled` is what CompileJson has made of
// the sources.
void PlayTrialGames(const std::vector<Shared::Serialization::ConfigurationSource>& sources,
                    std::span<const std::uint8_t> compiled);

}  // namespace Zendrik::LocalGame
