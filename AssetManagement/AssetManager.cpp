#include "AssetManagement/AssetManager.h"

#include "Engine/Content/Assets.h"

namespace AssetManagement {

// Throws an error if there is no content. This function needn't wait for anything, because the engine looks for its
// content before anything else runs.
Framework::Awaiter<> AssetManager::Init() {
  if (Engine::Assets::Current().IsEmpty()) throw Framework::InvalidOperationError("There is no content.");
  co_return;
}

}  // namespace AssetManagement
