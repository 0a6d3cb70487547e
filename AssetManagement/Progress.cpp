#include "AssetManagement/Progress.h"

#include "Engine/Frames/Waits.h"

namespace AssetManagement {

Framework::Awaiter<> Follow(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress) {
  // If nobody wants to hear of the progress, this loop is skipped, and the function only waits for the end.
  while (progress && !handle.IsDone()) {
    progress({handle.Percent()});
    co_await Engine::NextFrame();
  }
  co_await handle.Done();
}

}  // namespace AssetManagement
