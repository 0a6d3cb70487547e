#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "AssetManagement/Progress.h"
#include "Engine/Content/Assets.h"

// Loads assets of one class, and keeps them in memory until they are released or the loader is destroyed:
//
//   AssetLoader<Sprite> _sprites;
//   Sprite* icon = co_await _sprites.LoadAssetAsync("coin");   // null if it can't be loaded, or if the key is empty
//
// An asset is loaded only once, even if several ask for it. So if one of them releases it, it is released for all. An
// asset that could not be loaded isn't tried again until it is released. If the loader is destroyed, those who still
// wait for an asset never resume.
namespace AssetManagement {

// The part of AssetLoader<T> that is the same for every T.
class AnyAssetLoader {
 public:
  AnyAssetLoader(const AnyAssetLoader&) = delete;
  AnyAssetLoader& operator=(const AnyAssetLoader&) = delete;

  // `progress` is called in every frame of the load, but not when it is over.
  Framework::Awaiter<> PreloadAssetAsync(std::string_view key, Progress<LoadStatus> progress = {});

  // Whoever still waits for the asset gets an error.
  void Release(std::string_view key) { _held->Release(key); }
  void ReleaseAll();
  // Releases all assets. Whoever still waits for one gets null instead of an error.
  void Dispose();
  // Releases the asset as soon as `object` is destroyed.
  void Bind(std::string_view key, Engine::Object& object);

 protected:
  // AssetLoader<T> passes a function that loads a T.
  using Start = Engine::AnyLoadHandle (*)(std::string_view key);
  explicit AnyAssetLoader(Start start) : _start(start) {}
  ~AnyAssetLoader();

  // The asset is null if it can't be loaded. AssetLoader<T> converts the pointer to a T*.
  Framework::Awaiter<void*> Load(std::string_view key, Progress<LoadStatus> progress);
  // Returns null if nobody has asked for this asset.
  const Engine::AnyLoadHandle* Find(std::string_view key) const;

 private:
  // An asset can be released when some object is destroyed (see Bind). The loader may no longer exist then, so only a
  // weak pointer to this struct is kept for that.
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

  // Returns null if the asset isn't loaded.
  T* GetAsset(std::string_view key) const {
    const Engine::AnyLoadHandle* handle = Find(key);
    if (!handle) throw Framework::KeyNotFoundError();
    return static_cast<T*>(handle->Loaded().Target());
  }
  // The pointer is null if the asset couldn't be loaded. The optional is empty if the asset isn't loaded yet, or if
  // nobody has asked for it.
  std::optional<T*> TryGetAsset(std::string_view key) const {
    const Engine::AnyLoadHandle* handle = Find(key);
    return handle && handle->IsDone() ? std::optional(GetAsset(key)) : std::nullopt;
  }
};

}  // namespace AssetManagement
