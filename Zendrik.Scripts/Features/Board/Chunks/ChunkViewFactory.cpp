#include "Zendrik.Scripts/Features/Board/Chunks/ChunkViewFactory.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkContainer.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewFactory.h"

namespace Zendrik::Game {
namespace {

const Services<ChunkViewFactory> services;

constexpr std::size_t IdleChunksOfAKind = 2;  // how many copies of each variant are made in advance

}  // namespace

Awaiter<> ChunkViewFactory::Load() {
  const Ref<LandingZoneGenerationRules> rules = _area.AreaViewDescription()->Rules;
  std::vector<Awaiter<>> loads;
  for (const ChunkDescription& type : rules->ChunkDescriptions) {
    for (const ChunkData& variant : type.ChunkData) loads.push_back(LoadChunk(variant.AssetReferenceChunk.Key));
  }
  co_await Framework::AllOf(std::move(loads));
  if (rules->DescriptionSpawnProps) _props.Init(co_await LoadProps(rules->DescriptionSpawnProps->Props, _templates));
}

// Two kinds of chunks may have the same template by mistake.
Awaiter<> ChunkViewFactory::LoadChunk(std::string address) {
  const Ref<Engine::Object> chunk = co_await _templates.LoadAssetAsync(address);
  if (_pools.contains(address)) {
    Engine::Logger::LogWarning(chunk->Name() + " asset is contains in pool");
    co_return;
  }
  _pools.try_emplace(address, *chunk, _root.Root().AddChild("[Pool] " + address), IdleChunksOfAKind);
}

std::unique_ptr<ChunkView> ChunkViewFactory::Create(const Chunk& chunk, const Vector3& position) {
  const std::string& address = chunk.ChunkData->AssetReferenceChunk.Key;
  const auto pool = _pools.find(address);
  if (pool == _pools.end())
    throw Framework::ArgumentError(fmt::format("Asset for chunk '{}' was not preloaded", address));

  const auto rented = pool->second.Rent<LandingChunkContainer>(/*activate=*/true);
  LandingChunkContainer& container = *rented.Component;
  const Shared::TimeOfDay timeOfDay = _path.GetCurrentPath().EnvironmentData.CurrentTimeOfDay();
  container.Init(*_area.AreaViewDescription(), ToLandingZoneDayCycleType(timeOfDay), position);
  std::vector<PooledObject> objects = RentProps(container);
  objects.push_back(rented);

  std::vector<TileViewPtr> tiles = PlaceTiles(chunk, container);
  auto view = std::make_unique<ChunkView>(container, std::move(tiles), std::move(objects), _selector);
  _chunkCreated.Call(view.get());  // tells others, such as the sound of a boss that waits in this chunk
  return view;
}

std::vector<TileViewPtr> ChunkViewFactory::PlaceTiles(const Chunk& chunk, const LandingChunkContainer& container) {
  std::vector<TileViewPtr> tiles;
  const std::size_t tileCount = std::min(chunk.TileIndices.size(), container.TilePointTransform.size());
  for (std::size_t i = 0; i < tileCount; ++i) {
    tiles.push_back(_tiles.Create(/*tileId=*/chunk.TileIndices[i], /*anchor=*/*container.TilePointTransform[i]));
  }
  return tiles;
}

// Each piece of the board (chunk) has placeholders for props. Puts a random prop, such as a tree, at each of them.
std::vector<PooledObject> ChunkViewFactory::RentProps(const LandingChunkContainer& container) {
  std::vector<PooledObject> props;
  for (const Placeholder& placeholder : container.PlaceholdersProps) {
    Engine::Object* const propTemplate = _props.GenerateProps(placeholder.Name);
    if (propTemplate) {
      props.push_back(_props.ReplaceObject(placeholder, *propTemplate, container.Owner()));
    } else {
      // Either the area has no such props, or GenerateProps lets this placeholder stay empty.
      Engine::Logger::LogWarning(fmt::format("Not found props {} in chunk {}", placeholder.Name, container.Name()));
    }
  }
  return props;
}

}  // namespace Zendrik::Game
