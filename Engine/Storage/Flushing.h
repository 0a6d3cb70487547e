#pragma once

#include <functional>

namespace Engine {

// If true, Files waits until the data is really on the disk. If false, files still survive when the program is killed,
// but not a power cut. That is enough for a game that is played by a test or a bot, and much faster.
inline bool FilesWaitForDisk = true;

// Calls `write`, which can take a busy disk many seconds. If WhileFilesWait is set, another thread calls `write`, and
// this one calls WhileFilesWait again and again until that has ended. By this, a server keeps its connections alive.
void WaitForDisk(const std::function<void()>& write);
inline std::function<void()> WhileFilesWait;

}  // namespace Engine
