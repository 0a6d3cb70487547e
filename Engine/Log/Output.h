#pragma once

#include <string_view>

namespace Engine {

// Writes to the standard error output. Gives up after `patienceMs`, and returns false, if nobody takes the text:
// somebody may have stopped the terminal with Ctrl-S, or the program that reads the output may hang.
//
// This can be called after a crash, for it needs neither memory nor a lock.
bool TryPrint(std::string_view text, int patienceMs);

}  // namespace Engine
