#pragma once

#include <string_view>

namespace Zendrik::Shared::EmojisValidator {

// True for a text without emoji: those of Unicode Emoji 14.0, alone or combined, flags and keycaps included.
bool IsValid(std::string_view input);

}  // namespace Zendrik::Shared::EmojisValidator
