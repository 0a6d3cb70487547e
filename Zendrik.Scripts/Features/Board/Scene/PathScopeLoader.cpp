#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Features/Board/Areas/EnemiesViewService.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Chunks/Chunk.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkViewFactory.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardPools.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewFactory.h"

namespace Zendrik::Game {

// With everything loaded in advance, nobody has to wait while the player walks.
class PathScopeLoader final : public IScopeLoader<PathInstaller> {
 public:
  PathScopeLoader(TileSelector& rollTargetMark, TileViewStatesProvider& tileLooks,
                  PathAreaViewDescriptionProvider& area, PoolManagerInitializer& pools, TileViewFactory& tileViews,
                  ChunkViewFactory& chunkViews, ChunkFactory& chunks, EnemiesViewService& enemies)
      : _rollTargetMark(rollTargetMark),
        _tileLooks(tileLooks),
        _area(area),
        _pools(pools),
        _tileViews(tileViews),
        _chunkViews(chunkViews),
        _chunks(chunks),
        _enemies(enemies) {}

  // First loads how the tiles and the area look, because everything else depends on this.
  Awaiter<> ScopeLoadAsync(CancellationToken token) override {
    co_await Framework::AllOf(std::vector{_tileLooks.Load(), _area.Load()});
    if (token.IsCancelled()) co_return;

    // These two only sort what has been loaded, so they don't have to be awaited.
    _enemies.Load();
    _chunks.Prewarm();
    co_await Framework::AllOf(
        std::vector{_rollTargetMark.Load(), _tileViews.Load(), _chunkViews.Load(), _pools.Load()});
  }

 private:
  TileSelector& _rollTargetMark;
  TileViewStatesProvider& _tileLooks;
  PathAreaViewDescriptionProvider& _area;
  PoolManagerInitializer& _pools;
  TileViewFactory& _tileViews;
  ChunkViewFactory& _chunkViews;
  ChunkFactory& _chunks;
  EnemiesViewService& _enemies;
};

const Services<PathScopeLoader> services;

}  // namespace Zendrik::Game
