#pragma once

#include <functional>

#include "Engine/Content/LoadHandle.h"

namespace AssetManagement {

struct LoadStatus {
  float PercentProgress = 0;  // from 0 to 1
};

// A function that is called whenever there is news of a load. It may be empty.
template <class T>
using Progress = std::function<void(const T& status)>;

// Waits until a load is over. Until then, calls `progress` in every frame.
Framework::Awaiter<> Follow(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress);

}  // namespace AssetManagement
