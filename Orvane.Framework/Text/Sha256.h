#pragma once

#include <string>
#include <string_view>

namespace Framework {

// The SHA-256 digest in hexadecimal, for secrets that are only recognised and never shown.
std::string Sha256(std::string_view text);

}  // namespace Framework
