#pragma once

#include <array>
#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class PathRootProvider;

// Marks the tile to which a roll leads. If a fork lies before it, there are two such tiles, one on each way.
class TileSelector : public Service {
 public:
  explicit TileSelector(PathRootProvider& root) : _root(root) {}

  Awaiter<> Load();

  // Removes all earlier marks. At most two tiles can be marked.
  void SelectTiles(const std::vector<TileViewPtr>& tiles);
  void ClearSelection() { SelectTiles({}); }
  void ClearSelection(const TileView& tile);
  // During a fight, the marks are hidden.
  void HideSelection() const { SetShown(false); }
  void ShowSelection() const { SetShown(true); }

 private:
  struct Mark {
    Ref<Engine::Object> Object;
    std::optional<int> TileId;
  };

  void SetShown(bool isShown) const;

  PathRootProvider& _root;
  AssetManagement::AssetLoader<Engine::Object> _loader;
  std::array<Mark, 2> _marks;
};

}  // namespace Zendrik::Game
