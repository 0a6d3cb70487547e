#include "AssetManagement/AssetManager.h"

#include "Engine/Content/Assets.h"

namespace AssetManagement {

// If there is content, it can be loaded at once, so there is nothing to wait for.
Framework::Awaiter<> AssetManager::Init() {
  if (Engine::Assets::Current().IsEmpty()) throw Framework::InvalidOperationError("There is no content.");
  co_return;
}

}  // namespace AssetManagement
