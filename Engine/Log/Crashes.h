#pragma once

namespace Engine {

// From now on, a crash of this program prints the stack of the thread that has crashed, and an exception that nobody
// catches prints where it was thrown. The program then ends by the same signal as without this.
//
// `kill -ABRT` on a game that hangs shows where it hangs.
void PrintCrashes();

}  // namespace Engine
