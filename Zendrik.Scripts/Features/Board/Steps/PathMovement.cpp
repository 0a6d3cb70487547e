#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"

namespace Zendrik::Game::PathMovementHelper {

Vector3 GetNextTilePosition(Shared::IUser& user, PathViewManager& views) {
  Vector3 sum;
  float count = 0;
  for (const Shared::TileAhead& next : user.CurrentPath().GraphData.GetTilesForwardWithDistance(1)) {
    const TileViewPtr view = views.TryGetTileView(next.TileId);
    if (!view) continue;
    sum += view->Position();
    ++count;
  }
  if (count > 0) return sum / count;
  const TileViewPtr current = views.GetCurrentTileView();
  return current->Position() + current->Rotation() * Vector3{0, 0, 1};
}

}  // namespace Zendrik::Game::PathMovementHelper
