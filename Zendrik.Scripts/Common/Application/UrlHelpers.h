#pragma once

#include <string>
#include <string_view>

#include "Orvane.Framework/Collections/OrderedMap.h"

// Reads and writes the parameters of a URL: "https://example.com/invite?id=7&from=Ann" has the parameters id and from.
// Special characters, such as %20, are neither decoded nor encoded.
namespace Zendrik::Game::UrlHelpers {

using Parameters = Framework::OrderedMap<std::string, std::string>;

// If a name occurs twice, the last value counts. A URL without "?" is logged as an error.
Parameters ParseUrlParams(std::string_view url);
// Appends "?" even if there are no parameters.
std::string AppendUrlParams(std::string_view input, const Parameters& urlParams);

}  // namespace Zendrik::Game::UrlHelpers
