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

// The asset may be loaded already, or another caller may be waiting for it.
Awaiter<void*> AnyAssetLoader::Load(std::string_view key, Progress<LoadStatus> progress) {
  if (key.empty()) return Framework::ToAsync<void*>(nullptr);
  const Engine::AnyLoadHandle* handle = Find(key);
  const bool isNew = !handle;
  if (isNew) handle = &_held->Handles.emplace(key, _start(key)).first->second;
  return _tasks.Own(Wait(*handle, std::move(progress)));
}

// Throws an error if the asset is released during the wait, unless the whole loader was disposed.
Awaiter<void*> AnyAssetLoader::Wait(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress) {
  try {
    co_await Follow(handle, std::move(progress));
    co_return handle.Loaded().Target();
  } catch (...) {
    if (!_isDisposed) throw;
  }
  co_return nullptr;  // after Dispose, nobody needs the asset any more, so this is not an error
}

const Engine::AnyLoadHandle* AnyAssetLoader::Find(std::string_view key) const {
  const auto found = _held->Handles.find(key);
  return found == _held->Handles.end() ? nullptr : &found->second;
}

// Code that still waits for the asset continues at once, with an error, and may even destroy this loader. So the
// asset's handle is taken out of the map first.
void AnyAssetLoader::Held::Release(std::string_view key) {
  const auto found = Handles.find(key);
  if (found != Handles.end()) Handles.extract(found).mapped().Release();
}

// Code that still waits for an asset continues at once, and may even destroy this loader. So the map is emptied first.
void AnyAssetLoader::ReleaseAll() {
  for (const auto& [key, handle] : std::exchange(_held->Handles, {})) handle.Release();
}

void AnyAssetLoader::Dispose() {
  _isDisposed = true;
  ReleaseAll();
}

// The loader may be destroyed before the object.
void AnyAssetLoader::Bind(std::string_view key, Engine::Object& object) {
  const std::weak_ptr<Held> loader = _held;
  Engine::UntilDestroyed(object).OnCancelled([loader, key = std::string(key)] {
    if (const std::shared_ptr<Held> held = loader.lock()) held->Release(key);
  });
}

}  // namespace AssetManagement
