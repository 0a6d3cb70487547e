#include "Zendrik.Scripts/Features/Board/Scene/BoardPools.h"

#include <set>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewFactory.h"

namespace Zendrik::Game {

const Services<RuntimePoolManager, PoolManagerInitializer> services;

RuntimePoolManager::RuntimePoolManager(PathRootProvider& root) : PoolManager(root.Root()) {}

// Makes a pool for each tile effect and each enemy of the area, so that nobody has to wait for them on the board.
Awaiter<> PoolManagerInitializer::Load() {
  std::set<std::string> addresses;
  for (const auto& [key, look] : _tileLooks.States()) {
    for (const auto& [state, effect] : look->TileVFXPrefabs) addresses.insert(effect.AssetReference.Key);
  }
  const Ref<NpcsContainer>& npcs = _area.AreaViewDescription()->NpcsContainer;
  if (npcs) {
    for (const NpcViewConfiguration* npc : npcs->GetAllNpc()) addresses.insert(npc->Template.Key);
  }
  addresses.erase("");  // of effects and enemies without a template

  std::vector<Awaiter<>> loads;
  for (const std::string& address : addresses) loads.push_back(PrewarmPool(address));
  co_await Framework::AllOf(std::move(loads));
}

// With one copy in the pool, nobody has to wait when the board needs the first one.
Awaiter<> PoolManagerInitializer::PrewarmPool(std::string address) {
  Engine::Object* const loaded = co_await _templates.LoadAssetAsync(address);
  if (loaded) {
    _pools.Warm(address, *loaded, /*capacity=*/1);
  } else {
    Engine::Logger::LogWarning("Failed loaded prefab \"" + address + "\"");
  }
}

}  // namespace Zendrik::Game
