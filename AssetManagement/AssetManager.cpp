#include "AssetManagement/AssetManager.h"

#include "Engine/Content/Assets.h"

namespace AssetManagement {

// There is nothing to wait for: the engine has looked for its content before anything else runs.
Framework::Awaiter<> AssetManager::Init() {
  if (Engine::Assets::Current().IsEmpty()) throw Framework::InvalidOperationError("There is no content.");
  co_return;
}

}  // namespace AssetManagement
