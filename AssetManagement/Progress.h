#pragma once

#include <functional>

#include "Engine/Content/LoadHandle.h"

namespace AssetManagement {

// How far a load has come.
struct LoadStatus {
  float PercentProgress = 0;  // from 0 to 1
};

// Is told of each state in turn; may be empty.
template <class T>
using Progress = std::function<void(const T& status)>;

// Tells in every frame how far a load has come, until it is over.
Framework::Awaiter<> Follow(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress);

}  // namespace AssetManagement
