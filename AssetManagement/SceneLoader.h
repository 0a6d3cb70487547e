#pragma once

#include "AssetManagement/Progress.h"
#include "Engine/Content/Assets.h"

// Opens and closes scenes. Other scenes stay open. Once a scene is opened or closed, `progress` is called with 1.
namespace AssetManagement::SceneLoader {

// Throws an error if the scene can't be loaded.
Framework::Awaiter<Engine::Scene*> LoadAsync(std::string_view key,
                                             Engine::Assets::Activation activation = Engine::Assets::Activation::AtOnce,
                                             Progress<LoadStatus> progress = {});
Framework::Awaiter<> ReleaseAsync(Engine::Scene& scene, Progress<LoadStatus> progress = {});

}  // namespace AssetManagement::SceneLoader
