#pragma once

// Includes the library "backward", which reads the stack of calls, with the settings for this project. Only the files
// of this folder include it.

#include <elfutils/libdwfl.h>
#include <fcntl.h>

#include <cstring>
#include <filesystem>
#include <string_view>
#include <system_error>

namespace Engine {

// The process whose functions backward looks up. 0 stands for this process.
inline pid_t DescribedProcess = 0;

// Returns whether this file is the game's program, and not a library. `file` is its name as the system lists it for a
// process, which ends with " (deleted)" if the game was built anew meanwhile.
inline bool IsProgram(std::string_view file) {
  std::error_code error;
  return std::filesystem::read_symlink("/proc/self/exe", error) == file;
}

// Opens a file in which backward looks up functions. If the game was built anew while it runs, its name stands for
// another program now. The system keeps the old one as /proc/self/exe.
inline int FindElf(Dwfl_Module* module, void** data, const char* name, Dwarf_Addr start, char** file, Elf** elf) {
  if (!IsProgram(name)) return dwfl_linux_proc_find_elf(module, data, name, start, file, elf);
  *file = strdup(name);
  return open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
}

}  // namespace Engine

#define BACKWARD_HAS_DW 1  // it finds files and lines by libdw

// Some functions have no line numbers, such as those of the system. For them, backward would search the lines of the
// whole program, which takes seconds. This macro makes backward find nothing to search.
#define dwfl_module_nextcu(...) nullptr
#define dwfl_linux_proc_find_elf Engine::FindElf
#define dwfl_linux_proc_report(functions, self) \
  dwfl_linux_proc_report(functions, Engine::DescribedProcess ? Engine::DescribedProcess : self)
#include <backward.hpp>
#undef dwfl_linux_proc_report
#undef dwfl_linux_proc_find_elf
#undef dwfl_module_nextcu
