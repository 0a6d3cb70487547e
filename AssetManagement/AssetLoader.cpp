#include "AssetManagement/AssetLoader.h"

#include <utility>

#include "Engine/Objects/Lifetime.h"

namespace AssetManagement {

using Framework::Awaiter;

AnyAssetLoader::~AnyAssetLoader() {
  _tasks.Stop();
  ReleaseAll();
}

Awaiter<> AnyAssetLoader::PreloadAssetAsync(std::string_view key, Progress<LoadStatus> progress) {
  co_await Load(key, std::move(progress));
}

Awaiter<void*> AnyAssetLoader::Load(std::string_view key, Progress<LoadStatus> progress) {
  const Engine::AnyLoadHandle* handle = Find(key);
  if (!handle) handle = &_held->Handles.emplace(key, _start(key)).first->second;
  return _tasks.Own(Wait(*handle, std::move(progress)));
}

Awaiter<void*> AnyAssetLoader::Wait(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress) {
  try {
    co_await Follow(handle, std::move(progress));
    co_return handle.Loaded().Target();
  } catch (...) {
    if (!_isDisposed) throw;
  }
  co_return nullptr;
}

const Engine::AnyLoadHandle* AnyAssetLoader::Find(std::string_view key) const {
  const auto found = _held->Handles.find(key);
  return found == _held->Handles.end() ? nullptr : &found->second;
}

// Whoever waits resumes inside a release, and may use or destroy the loader.
void AnyAssetLoader::Held::Release(std::string_view key) {
  const auto found = Handles.find(key);
  if (found != Handles.end()) Handles.extract(found).mapped().Release();
}

void AnyAssetLoader::ReleaseAll() {
  for (const auto& [key, handle] : std::exchange(_held->Handles, {})) handle.Release();
}

void AnyAssetLoader::Dispose() {
  _isDisposed = true;
  ReleaseAll();
}

void AnyAssetLoader::Bind(std::string_view key, Engine::Object& object) {
  const std::weak_ptr<Held> loader = _held;
  Engine::UntilDestroyed(object).OnCancelled([loader, key = std::string(key)] {
    if (const std::shared_ptr<Held> held = loader.lock()) held->Release(key);
  });
}

}  // namespace AssetManagement
