/*
 * Turns a chunk's data into a ChunkView built from pooled objects. Load has to finish first,
 * because Create throws if the chunk's address has no pool. Create initializes a rented chunk
 * before it adds props and tiles.
 */
#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkView.h"
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class IPropsGenerator;
class PathDataProvider;
class PathRootProvider;
class TileViewFactory;

// All templates of chunks are loaded in advance and copied into pools, so that nobody has to wait while the player
// walks.
class ChunkViewFactory : public Service {
 public:
  ChunkViewFactory(PathRootProvider& root, PathAreaViewDescriptionProvider& area, PathDataProvider& path,
                   TileViewFactory& tiles, TileSelector& selector, IPropsGenerator& props)
      : _root(root), _area(area), _path(path), _tiles(tiles), _selector(selector), _props(props) {}

  Awaiter<> Load();

  std::unique_ptr<ChunkView> Create(const Chunk& chunk, const Vector3& position);
  // Raised before Create returns, so PathViewManager doesn't have the view in its map yet.
  const Tools::Trigger1<ChunkView*>& ChunkCreatedTrigger() const { return _chunkCreated; }

 private:
  // Taken by value, so that the address still exists after the wait for the template.
  Awaiter<> LoadChunk(std::string address);
  // Stops at the shorter list: six tile ids and five anchors give five tiles.
  std::vector<TileViewPtr> PlaceTiles(const Chunk& chunk, const LandingChunkContainer& container);
  std::vector<PooledObject> RentProps(const LandingChunkContainer& container);

  PathRootProvider& _root;
  PathAreaViewDescriptionProvider& _area;
  PathDataProvider& _path;
  TileViewFactory& _tiles;
  TileSelector& _selector;
  IPropsGenerator& _props;
  // Declared before _pools, and so destroyed after them.
  AssetManagement::AssetLoader<Engine::Object> _templates;
  std::map<std::string, Pool, std::less<>> _pools;
  Tools::Trigger1<ChunkView*> _chunkCreated;
};

}  // namespace Zendrik::Game
