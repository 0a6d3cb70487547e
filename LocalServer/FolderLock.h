#pragma once

#include <filesystem>

namespace LocalServer {

// Keeps other games out of a folder, for two would overwrite each other's players, or be one player at the server.
class FolderLock {
 public:
  // Waits a moment for one that is just ending, and then throws.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int _descriptor;
};

}  // namespace LocalServer
