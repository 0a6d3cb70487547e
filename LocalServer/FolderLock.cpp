#include "LocalServer/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <system_error>
#include <thread>

#include "Orvane.Framework/Errors/Errors.h"

namespace LocalServer {

FolderLock::FolderLock(const std::filesystem::path& folder) {
  using namespace std::chrono_literals;
  std::filesystem::create_directories(folder);
  _descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (_descriptor < 0) throw std::system_error(errno, std::generic_category(), folder.string());

  // Another game may just be ending, and still have locked the folder.
  const auto end = std::chrono::steady_clock::now() + 1s;
  while (true) {
    const bool isInUse = flock(_descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (!isInUse) return;  // also if the file system knows no locks
    if (std::chrono::steady_clock::now() >= end) break;
    std::this_thread::sleep_for(10ms);
  }

  close(_descriptor);
  throw Framework::InvalidOperationError(
      "Another game is using " + folder.string() +
      ". Close that one first; --data names another folder, with a game of its own.");
}

FolderLock::~FolderLock() {
  close(_descriptor);  // also unlocks the folder
}

}  // namespace LocalServer
