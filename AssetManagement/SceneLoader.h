#pragma once

#include "AssetManagement/Progress.h"
#include "Engine/Content/Assets.h"

// Opens scenes beside those that are there, and closes them. The progress always ends with 1.
namespace AssetManagement::SceneLoader {

// Fails with the error of a scene that can't be loaded.
Framework::Awaiter<Engine::Scene*> LoadAsync(std::string_view key,
                                             Engine::Assets::Activation activation = Engine::Assets::Activation::AtOnce,
                                             Progress<LoadStatus> progress = {});
Framework::Awaiter<> ReleaseAsync(Engine::Scene& scene, Progress<LoadStatus> progress = {});

}  // namespace AssetManagement::SceneLoader
