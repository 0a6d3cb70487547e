#pragma once

#include <exception>

namespace Engine {

// From now on, a crash of this program prints the stack of the thread that has crashed, and an exception that nobody
// catches prints where it was thrown. The program then ends by the same signal as without this.
//
// `kill -ABRT` on a game that hangs shows where it hangs.
void PrintCrashes();

// Returns whether an exception that has reached main is a message for the user who has started the program, such as
// "Another game is using this folder". Any other exception, such as an IndexError, is a mistake in the code. If main
// throws it again, it is printed as described above.
bool IsMessageForUser(const std::exception& error);

}  // namespace Engine
