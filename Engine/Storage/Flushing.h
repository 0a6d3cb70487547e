#pragma once

#include <functional>

namespace Engine {

// If true, Files waits until the data is really on the disk. If false, files still survive when the program is killed,
// but not a power cut. That is enough for a game that is played by a test or a bot, and much faster.
inline bool FilesWaitForDisk = true;

// If set, Files::Write calls this again and again until the disk has taken the file, which can take a busy disk many
// seconds. By this, a server keeps its connections alive.
inline std::function<void()> WhileFilesWait;

}  // namespace Engine
