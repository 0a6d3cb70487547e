#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"

namespace Zendrik::Shared::Serialization {

// Finds misspelt ids in the configuration, such as an action that gives the player "suply". Without this check, the
// game would start, and fail only when a player carries out this action.
//
// Throws a FormatError with a line for each unknown id. The line says in which file and entry the id stands, and what
// it should be the id of. There is also a line for each text field that is missing in the table in
// ConfigurationIds.cpp, which says what the fields refer to.
//
// `compiled` is what CompileJson has made of the sources.
void CheckIds(const std::vector<ConfigurationSource>& sources, std::span<const std::uint8_t> compiled);

}  // namespace Zendrik::Shared::Serialization
