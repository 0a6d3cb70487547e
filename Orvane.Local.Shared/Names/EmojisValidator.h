#pragma once

#include <string_view>

namespace Zendrik::Shared::EmojisValidator {

// Returns whether the text is free of emoji. This finds all emoji of Unicode Emoji 14.0, including flags and digits in
// a frame.
bool IsValid(std::string_view input);

}  // namespace Zendrik::Shared::EmojisValidator
