/*
 * Reads the current path, its graph and the current tile through the user at each call and keeps
 * no copy.
 */
#pragma once

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {

class PathDataProvider {
 public:
  explicit PathDataProvider(Shared::IUser& user) : _user(user) {}

  // Although const, this gives callers a path they can change, because const here protects only
  // the reference.
  Shared::CurrentPathData& GetCurrentPath() const { return _user.CurrentPath(); }
  Shared::PathGraphData& GetCurrentPathGraphData() const { return GetCurrentPath().GraphData; }
  const Shared::TileDescription* GetCurrentTile() const { return GetCurrentPathGraphData().CurrentTile(); }
  int GetCurrentTileId() const { return GetCurrentPathGraphData().CurrentTileId(); }

 private:
  // Not owned, so the user must outlive this object.
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
