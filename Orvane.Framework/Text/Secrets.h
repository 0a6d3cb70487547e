#pragma once

#include <string>
#include <string_view>

namespace Framework {

// A text from outside without a secret that it may repeat, as it stands or as it looks within an address. What is
// shorter than 8 bytes is no secret and stays, for it may be part of any word.
std::string WithoutSecret(std::string text, std::string_view secret);

}  // namespace Framework
