#pragma once

#include <string>
#include <string_view>

namespace Framework {

// Percent-encodes everything but letters, digits and "-_.~", for a name or a value within an address.
std::string EscapeUrl(std::string_view text);

// The same in the style of forms: a space becomes "+".
std::string EscapeForm(std::string_view text);

}  // namespace Framework
