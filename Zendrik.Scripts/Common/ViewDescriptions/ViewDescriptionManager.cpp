#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"

#include <fmt/format.h>

#include <map>
#include <memory>
#include <set>
#include <utility>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {
namespace {

// All descriptions that are loaded.
struct Cache {
  // The first scene of the application that has made this cache. This Ref is empty once the application has ended.
  Ref<Engine::Scene> Run = Engine::World::Current().FirstScene();
  AssetManagement::AssetLoader<ViewDescription> Loader;
  std::map<std::string, Ref<ViewDescription>> Loaded;  // by their keys, such as "CounterViewDescription_coins"
  std::map<std::string, int> Holders;                  // for each key, how many have asked for it and not released it
  std::set<std::string> RequestedClasses;              // only for the warnings of WarnOfUnknown
};

// A test may run several applications one after the other, and each gets a new cache.
Cache& Cached() {
  static std::unique_ptr<Cache> cache;
  // `Run` is null if the application that has made the cache has ended.
  const bool isOfThisRun = cache && cache->Run;
  if (!isOfThisRun) {
    // `old` is destroyed at the end of this block. Code that this calls may call Cached, and must get the new cache.
    const std::unique_ptr<Cache> old = std::exchange(cache, std::make_unique<Cache>());
  }
  return *cache;
}

void Warn(std::string_view text) {
  Engine::Logger::LogWarning(text, "client");
}

// Somebody has released a description too often, or has loaded it as a description of another class.
void WarnOfUnknown(const std::type_info& type, std::string_view id) {
  const std::string className = Framework::TypeName(type);
  const bool wasClassEverLoaded = Cached().RequestedClasses.contains(className);
  if (wasClassEverLoaded) {
    Warn(fmt::format("Cannot release description with id - `{}`. Not found it in cached descriptions!", id));
  } else {
    Warn(fmt::format("Cannot release description with id - `{}`. Not found descriptions in cache with key - `{}`!", id,
                     className));
  }
}

}  // namespace

std::string ViewDescriptionManager::GetKey(const std::type_info& type, std::string_view id) {
  return fmt::format("{}_{}", Framework::TypeName(type), id);
}

// A description says how something of the configuration looks, such as the icon of a counter.
Framework::Awaiter<Ref<ViewDescription>> ViewDescriptionManager::Load(const std::type_info& type, std::string_view id) {
  const std::string key = GetKey(type, id);
  ++Cached().Holders[key];  // the description stays loaded until Release was called as often as this
  const auto loaded = Cached().Loaded.find(key);
  if (loaded != Cached().Loaded.end()) co_return loaded->second;

  Cached().RequestedClasses.insert(Framework::TypeName(type));  // only for the warnings of Release
  const Ref<ViewDescription> description = co_await Cached().Loader.LoadAssetAsync(key);
  Cached().Loaded[key] = description;
  co_return description;
}

Ref<ViewDescription> ViewDescriptionManager::Find(const std::type_info& type, std::string_view id) {
  const auto loaded = Cached().Loaded.find(GetKey(type, id));
  return loaded == Cached().Loaded.end() ? nullptr : loaded->second;
}

void ViewDescriptionManager::Release(const std::type_info& type, const ViewDescription* viewDescription) {
  if (!viewDescription) return Warn("Trying to release null ViewDescription!");
  if (viewDescription->Id().empty()) return;  // a plain one, which was never loaded
  const std::string key = GetKey(type, viewDescription->Id());
  if (!Cached().Loaded.contains(key)) return WarnOfUnknown(type, viewDescription->Id());

  const int holdersLeft = --Cached().Holders[key];
  if (holdersLeft > 0) return;
  Cached().Loaded.erase(key);
  Cached().Loader.Release(key);
}

// Called when the game is loaded again, even if somebody hasn't released all descriptions.
void ViewDescriptionManager::ReleaseAll() {
  // Empty the list before the loop, because other code may load a description again while the loop runs.
  for (const auto& [key, description] : std::exchange(Cached().Loaded, {})) {
    Cached().Holders.erase(key);
    Cached().Loader.Release(key);
  }
  Cached().RequestedClasses.clear();  // the classes of all descriptions that were ever loaded, only for warnings
}

}  // namespace Zendrik::Game
