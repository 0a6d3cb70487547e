#pragma once

#include <sys/types.h>

#include <exception>
#include <span>
#include <string>

// Describes call stacks: the functions that had called each other, the innermost first, each with its file and line:
//
//   at Engine::Files::Read(std::string const&) const (Engine/Storage/Files.cpp:57)
//   at Engine::Preferences::Preferences(Engine::Files const&) (Engine/Storage/Preferences.cpp:25)
//
// Inlined functions are listed too, by their short names. What only passes calls on, such as an Event, is left out.
namespace Engine {

// Returns the call stack from the moment when the exception was first thrown, even if it was caught and thrown again
// since then. If another error has caused the exception, returns the stack of that error. Returns "" if there is no
// exception, or if no memory is left for the text.
std::string StackOf(const std::exception_ptr& exception);

// Returns a line for each function of the stack. Functions of libraries are left out, because they differ from one
// machine to another.
//
// A new process can describe the stack of another one that runs the same program. `process` is the number of the other
// one then, and functions of libraries are listed too.
std::string DescribeStack(std::span<void* const> addresses, pid_t process = 0);

}  // namespace Engine
