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

struct Cache {
  Ref<Engine::Scene> Run = Engine::World::Current().FirstScene();
  AssetManagement::AssetLoader<ViewDescription> Loader;
  std::map<std::string, Ref<ViewDescription>> Loaded;  // by address
  std::map<std::string, int> Holders;                  // of each address, those who wait for it included
  std::set<std::string> RequestedClasses;
};
// Begins empty with each run of the application.
Cache& Cached() {
  static std::unique_ptr<Cache> cache;
  if (!cache || !cache->Run) {
    // Whoever has waited for the old one may ask the new one as it goes.
    const std::unique_ptr<Cache> old = std::exchange(cache, std::make_unique<Cache>());
  }
  return *cache;
}

}  // namespace

std::string ViewDescriptionManager::GetKey(const std::type_info& type, std::string_view id) {
  return fmt::format("{}_{}", Framework::TypeName(type), id);
}

Framework::Awaiter<Ref<ViewDescription>> ViewDescriptionManager::Load(const std::type_info& type, std::string_view id) {
  const std::string key = GetKey(type, id);
  ++Cached().Holders[key];
  if (const auto loaded = Cached().Loaded.find(key); loaded != Cached().Loaded.end()) co_return loaded->second;
  Cached().RequestedClasses.insert(Framework::TypeName(type));
  const Ref<ViewDescription> description = co_await Cached().Loader.LoadAssetAsync(key);
  Cached().Loaded[key] = description;
  co_return description;
}

Ref<ViewDescription> ViewDescriptionManager::Find(const std::type_info& type, std::string_view id) {
  const auto loaded = Cached().Loaded.find(GetKey(type, id));
  return loaded == Cached().Loaded.end() ? nullptr : loaded->second;
}

void ViewDescriptionManager::Release(const std::type_info& type, const ViewDescription* viewDescription) {
  const auto warn = [](std::string_view text) { Engine::Logger::LogWarning(text, "client"); };
  if (!viewDescription) return warn("Trying to release null ViewDescription!");
  const std::string key = GetKey(type, viewDescription->Id());
  if (Cached().Loaded.contains(key)) {
    if (--Cached().Holders[key] > 0) return;
    Cached().Loaded.erase(key);
    Cached().Loader.Release(key);
  } else if (const std::string name = Framework::TypeName(type); Cached().RequestedClasses.contains(name)) {
    warn(fmt::format("Cannot release description with id - `{}`. Not found it in cached descriptions!",
                     viewDescription->Id()));
  } else {
    warn(fmt::format("Cannot release description with id - `{}`. Not found descriptions in cache with key - `{}`!",
                     viewDescription->Id(), name));
  }
}

void ViewDescriptionManager::ReleaseAll() {
  for (const auto& [key, description] : std::exchange(Cached().Loaded, {})) {
    Cached().Holders.erase(key);
    Cached().Loader.Release(key);
  }
  Cached().RequestedClasses.clear();
}

}  // namespace Zendrik::Game
