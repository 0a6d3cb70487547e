#pragma once

#include <string>
#include <string_view>

namespace Framework {

// Encodes a text, so that it can be a name or a value within an address: "a&b c" gives "a%26b%20c". Only letters,
// digits and "-_.~" stay as they are.
std::string EscapeUrl(std::string_view text);

// Does the same as EscapeUrl, but turns a space into "+", as web forms do: "a&b c" gives "a%26b+c".
std::string EscapeForm(std::string_view text);

}  // namespace Framework
