#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "AssetManagement/Progress.h"
#include "Engine/Content/Assets.h"

// Loads assets of one class for their holder, and lets them go with itself:
//
//   AssetLoader<Sprite> _sprites;
//   Sprite* icon = co_await _sprites.LoadAssetAsync(look.Icon);   // null when it can't be loaded
//
// An asset is loaded once, however many ask for it, and one release lets it go for all of them. A failed load stays
// failed until it is released. Those who wait for a loader that goes never resume.
namespace AssetManagement {

class AnyAssetLoader {
 public:
  AnyAssetLoader(const AnyAssetLoader&) = delete;
  AnyAssetLoader& operator=(const AnyAssetLoader&) = delete;

  // The progress is not told of the end.
  Framework::Awaiter<> PreloadAssetAsync(std::string_view key, Progress<LoadStatus> progress = {});

  // Whoever still waits for the asset gets an error.
  void Release(std::string_view key) { _held->Release(key); }
  void ReleaseAll();
  // Releases all; whoever still waits gets null instead of an error.
  void Dispose();
  // Releases the asset when the object is destroyed.
  void Bind(std::string_view key, Engine::Object& object);

 protected:
  using Start = Engine::AnyLoadHandle (*)(std::string_view key);
  explicit AnyAssetLoader(Start start) : _start(start) {}
  ~AnyAssetLoader();

  Framework::Awaiter<void*> Load(std::string_view key, Progress<LoadStatus> progress);
  const Engine::AnyLoadHandle* Find(std::string_view key) const;

 private:
  struct Held {
    std::map<std::string, Engine::AnyLoadHandle, std::less<>> Handles;

    void Release(std::string_view key);
  };

  Framework::Awaiter<void*> Wait(Engine::AnyLoadHandle handle, Progress<LoadStatus> progress);

  Start _start;
  std::shared_ptr<Held> _held = std::make_shared<Held>();
  bool _isDisposed = false;
  Framework::Tasks _tasks;
};

template <class T>
class AssetLoader : public AnyAssetLoader {
 public:
  AssetLoader()
      : AnyAssetLoader(
            [](std::string_view key) -> Engine::AnyLoadHandle { return Engine::Assets::Current().Load<T>(key); }) {}

  Framework::Awaiter<T*> LoadAssetAsync(std::string_view key, Progress<LoadStatus> progress = {}) {
    co_return static_cast<T*>(co_await Load(key, std::move(progress)));
  }

  // What has been loaded; null while it loads. Fails for what nobody asked for.
  T* GetAsset(std::string_view key) const {
    const Engine::AnyLoadHandle* handle = Find(key);
    if (!handle) throw Framework::KeyNotFoundError();
    return static_cast<T*>(handle->Loaded().Target());
  }
  // Nothing until the load is over.
  std::optional<T*> TryGetAsset(std::string_view key) const {
    const Engine::AnyLoadHandle* handle = Find(key);
    return handle && handle->IsDone() ? std::optional(GetAsset(key)) : std::nullopt;
  }
};

}  // namespace AssetManagement
