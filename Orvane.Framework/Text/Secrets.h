#pragma once

#include <string>
#include <string_view>

namespace Framework {

// A text from outside without a secret that it may repeat, as it stands or as it looks within an address.
std::string WithoutSecret(std::string text, std::string_view secret);

}  // namespace Framework
