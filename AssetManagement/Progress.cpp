#include "AssetManagement/Progress.h"

#include "Engine/Frames/Waits.h"

namespace AssetManagement {

// Waits until a load is over, and tells in every frame how far it has come.
Framework::Awaiter<> Follow(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress) {
  // This loop is skipped if nobody wants to hear of the progress.
  while (progress && !handle.IsDone()) {
    progress({handle.Percent()});
    co_await Engine::NextFrame();
  }
  co_await handle.Done();
}

}  // namespace AssetManagement
