#include "AssetManagement/AssetManager.h"

#include "Engine/Content/Assets.h"

namespace AssetManagement {

// Throws an error if there is no content. Otherwise, content can be loaded at once, so there is nothing to wait for.
Framework::Awaiter<> AssetManager::Init() {
  if (Engine::Assets::Current().IsEmpty()) throw Framework::InvalidOperationError("There is no content.");
  co_return;
}

}  // namespace AssetManagement
