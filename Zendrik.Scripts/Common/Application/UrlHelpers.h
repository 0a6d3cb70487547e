#pragma once

#include <string>
#include <string_view>

#include "Orvane.Framework/Collections/OrderedMap.h"

// The parameters of an address, as they stand: nothing is escaped or unescaped.
namespace Zendrik::Game::UrlHelpers {

using Parameters = Framework::OrderedMap<std::string, std::string>;

// A later key replaces an earlier one, and a part without "=" is passed over. An address without any is logged.
Parameters ParseUrlParams(std::string_view url);
// The "?" is appended even for none.
std::string AppendUrlParams(std::string_view input, const Parameters& urlParams);

}  // namespace Zendrik::Game::UrlHelpers
