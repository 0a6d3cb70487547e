#include "AssetManagement/Progress.h"

#include "Engine/Frames/Waits.h"

namespace AssetManagement {

Framework::Awaiter<> Follow(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress) {
  while (progress && !handle.IsDone()) {
    progress({handle.Percent()});
    co_await Engine::NextFrame();
  }
  co_await handle.Done();
}

}  // namespace AssetManagement
