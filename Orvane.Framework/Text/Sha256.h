#pragma once

#include <string>
#include <string_view>

namespace Framework {

// Returns the SHA-256 digest of a text as hexadecimal digits. It can be stored instead of a secret, to recognise the
// secret when it is given again.
std::string Sha256(std::string_view text);

}  // namespace Framework
