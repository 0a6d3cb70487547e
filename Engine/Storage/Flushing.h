#pragma once

namespace Engine {

// If true, Files waits until the data is really on the disk. If false, files still survive when the program is killed,
// but not a power cut. That is enough for a game that is played by a test or a bot, and much faster.
inline bool FilesWaitForDisk = true;

}  // namespace Engine
