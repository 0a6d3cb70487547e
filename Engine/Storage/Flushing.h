#pragma once

namespace Engine {

// Whether Files waits until the disk has what it writes. Without that a file still outlasts its program being killed,
// but no cut of the power: enough for a game that is played by a test or a bot.
inline bool FilesWaitForDisk = true;

}  // namespace Engine
