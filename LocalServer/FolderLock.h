#pragma once

#include <filesystem>

namespace LocalServer {

// Keeps other games from using a folder while this one does. Otherwise two servers would overwrite each other's
// players, or two clients would sign in as the same player.
class FolderLock {
 public:
  // If another game is using the folder, waits up to one second, because that game may just be ending. Then throws.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int _descriptor;
};

}  // namespace LocalServer
