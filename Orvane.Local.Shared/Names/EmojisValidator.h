#pragma once

#include <string_view>

namespace Zendrik::Shared::EmojisValidator {

// Returns false if the text contains any emoji of Unicode Emoji 14.0, including flags and digits in a frame.
bool IsValid(std::string_view input);

}  // namespace Zendrik::Shared::EmojisValidator
