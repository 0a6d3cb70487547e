#pragma once

#include <exception>

namespace Engine {

// Call this when the program starts. If the program crashes later, it then prints which functions have led to the
// crash. If nobody catches an exception, it prints where the exception was thrown.
//
// `kill -ABRT` on a game that hangs shows where it hangs.
void PrintCrashes();

// Returns whether an exception that has reached main is a message for the user who has started the program, such as
// "Another game is using this folder". Any other exception, such as an IndexError, is a mistake in the code. If main
// throws it again, the program prints where it came from.
bool IsMessageForUser(const std::exception& error);

}  // namespace Engine
