/*
 * Keeps one cache for the whole program, in which each description is stored under a key made of
 * its class name and id. Loading fills the cache, finding only reads it, and releasing removes
 * entries and gives their keys back to the asset loader.
 */
#include "Zendrik.Scripts/ViewDescriptions/ViewDescriptionManager.h"

#include <fmt/format.h>

#include <map>
#include <set>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {
namespace {

struct Cache {
  AssetManagement::AssetLoader<ViewDescription> Loader;
  std::map<std::string, Ref<ViewDescription>> Loaded;  // by address
  // Only chooses the warning when a release finds no entry. Releasing a single description leaves
  // its class in here.
  std::set<std::string> RequestedClasses;
};
Cache& Cached() {
  static Cache cache;
  return cache;
}

}  // namespace

std::string ViewDescriptionManager::GetKey(const std::type_info& type, std::string_view id) {
  return fmt::format("{}_{}", Framework::TypeName(type), id);
}

Framework::Awaiter<ViewDescription*> ViewDescriptionManager::Load(const std::type_info& type, std::string_view id) {
  const std::string key = GetKey(type, id);
  if (const auto loaded = Cached().Loaded.find(key); loaded != Cached().Loaded.end()) co_return loaded->second.Get();
  Cached().RequestedClasses.insert(Framework::TypeName(type));
  ViewDescription* const description = co_await Cached().Loader.LoadAssetAsync(key);
  // A null result is stored too, so the next call answers null without asking the loader again.
  Cached().Loaded[key] = description;
  co_return description;
}

// Nothing means not loaded, while an optional that holds null means loaded without a result.
std::optional<ViewDescription*> ViewDescriptionManager::Find(const std::type_info& type, std::string_view id) {
  const auto loaded = Cached().Loaded.find(GetKey(type, id));
  return loaded == Cached().Loaded.end() ? std::nullopt : std::optional(loaded->second.Get());
}

void ViewDescriptionManager::Release(const std::type_info& type, const ViewDescription* viewDescription) {
  const auto warn = [](std::string_view text) { Engine::Logger::LogWarning(text, "client"); };
  if (!viewDescription) return warn("Trying to release null ViewDescription!");
  const std::string key = GetKey(type, viewDescription->Id());
  // Users aren't counted: one release drops the entry for everybody.
  if (Cached().Loaded.contains(key)) {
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
  // The map is emptied before the first release, and the old entries live until the loop ends.
  for (const auto& [key, description] : std::exchange(Cached().Loaded, {})) Cached().Loader.Release(key);
  Cached().RequestedClasses.clear();
}

}  // namespace Zendrik::Game
