#pragma once

// Includes the library "backward", which reads the stack of calls, with the settings for this project. Only the files
// of this folder include it.

#include <elfutils/libdwfl.h>

#define BACKWARD_HAS_DW 1  // it finds files and lines by libdw

// Some functions have no line numbers, such as those of the system. For them, backward would search the lines of the
// whole program, which takes seconds. This macro makes backward find nothing to search.
#define dwfl_module_nextcu(...) nullptr
#include <backward.hpp>
#undef dwfl_module_nextcu
