#pragma once

#include <filesystem>

namespace LocalServer {

// Keeps other games from using a folder while this one does. Otherwise two servers would overwrite each other's
// players, or two clients would sign in as the same player.
class FolderLock {
 public:
  // Locks the folder for this game. Throws if another game is using the folder. Before that, waits for a second,
  // because the other game may just be ending.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int _descriptor;
};

}  // namespace LocalServer
