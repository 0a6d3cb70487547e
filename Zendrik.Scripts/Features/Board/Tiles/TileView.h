#pragma once

#include <map>

#include "Orvane.Framework/Promises/Cancellation.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Shared {
struct TileDescription;
}

namespace Zendrik::Game {

class AudioManager;
class LandingZoneObject;
class NavigationSystem;
class TilePushMono;
class TileViewStatesProvider;

// When a tile's piece of the board is removed, the tile is disposed. A scenario may still have a pointer to it, and can
// ask for its position. Functions that would change the tile then throw an InvalidOperationError.
class TileView {
 public:
  // The two looks of a tile: Default when it appears, and then Idle, if the tile has such a look.
  enum class State { Default, Idle };
  struct RentedEffect {
    PooledTypedObject<LandingZoneObject> Object;
    bool IsIndestructible = false;
  };

  TileView(int tileId, const Shared::TileDescription& tile, PooledTypedObject<TilePushMono> object,
           const TileViewStatesProvider& looks, AudioManager& audio, NavigationSystem& navigation);
  TileView(const TileView&) = delete;
  TileView& operator=(const TileView&) = delete;

  int TileId() const { return _tileId; }
  const Shared::TileDescription& Tile() const { return _tile; }
  // The middle of the tile's upper side, and the direction of the road there.
  Vector3 Position() const { return _position; }
  Engine::Rotation Rotation() const { return _rotation; }
  Engine::Object& GetTransform() const;
  bool CanDropDiceOnRight() const { return _currentLook->CanDropDiceOnRight; }
  const Tools::Property<bool>& IsPassed() const { return _isPassed; }
  bool IsDisposed() const { return _isDisposed; }

  // These do nothing if the player has already been on the tile.
  void PlayShow();
  void PlayHide();
  // The colours of the tile disappear.
  void SetPass(bool immediately);
  Framework::Awaiter<> PlayStand(Framework::CancellationToken token = {});
  // Replaces one of the tile's two looks (see State) by the look with this key.
  bool TrySetViewState(State state, std::string_view lookKey);

  const TileVFXData* GetVFXByType(TileStateType event) const;
  // Starts the effect that belongs to this event, and fades out the effects that have to end now.
  bool TrySpawnVFX(TileStateType event, PoolManager& pools, bool activate);
  // Fades out the effects that have to end when this event happens on the tile.
  void DisableVFX(TileStateType event);
  // The effect stays until the tile is cleared, or until another effect for the same event replaces it.
  void AddRentVFX(PooledTypedObject<LandingZoneObject> effect, TileStateType event, bool indestructible);
  LandingZoneObject* GetRentVFX(TileStateType event) const;
  const RentedEffect* TryGetPooledObject(TileStateType event) const;

  void AddRentEnemy(PooledObject enemy);
  void ClearEnemies();
  // Removes all enemies and effects from the tile. Effects that are marked as indestructible are only switched off,
  // except if the tile itself is removed from the board.
  void ClearLandingZoneObjects(bool isTileRemoved);

  void Dispose();

 private:
  void ThrowIfDisposed() const;
  void ShowIdle();

  const int _tileId;
  const Shared::TileDescription& _tile;
  const PooledTypedObject<TilePushMono> _object;
  const Vector3 _position;
  const Engine::Rotation _rotation;
  const TileViewStatesProvider& _looks;
  AudioManager& _audio;
  NavigationSystem& _navigation;
  const TileViewState* _defaultLook;
  const TileViewState* _idleLook;  // null if the tile has no second look
  const TileViewState* _currentLook;
  Tools::Property<bool> _isPassed;
  std::map<TileStateType, RentedEffect> _effects;
  std::vector<PooledObject> _enemies;
  bool _isDisposed = false;
};

using TileViewPtr = std::shared_ptr<TileView>;

}  // namespace Zendrik::Game
