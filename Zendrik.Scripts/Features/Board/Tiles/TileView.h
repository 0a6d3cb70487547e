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

// A tile on the board, with the effects and enemies that were rented onto it.
//
// Its chunk disposes it when it goes. It is shared because a scenario may hold it for longer: it then still knows
// where it lay, and whatever would change it throws.
class TileView {
 public:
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
  // The middle of its top, and the way that the road leads there.
  Vector3 Position() const { return _position; }
  Engine::Rotation Rotation() const { return _rotation; }
  Engine::Object& GetTransform() const;
  bool CanDropDiceOnRight() const { return _currentLook->CanDropDiceOnRight; }
  const Tools::Property<bool>& IsPassed() const { return _isPassed; }
  bool IsDisposed() const { return _isDisposed; }

  // A tile that was passed or stood on is shown no more.
  void PlayShow();
  void PlayHide();
  void SetPass(bool immediately);
  Framework::Awaiter<> PlayStand(Framework::CancellationToken token = {});
  // False when there is no look of that key.
  bool TrySetViewState(State state, std::string_view lookKey);

  // Of the present look; null when it has none.
  const TileVFXData* GetVFXByType(TileStateType type) const;
  bool TrySpawnVFX(TileStateType type, PoolManager& pools, bool activate);
  // Those that end when the tile enters this state. They stay rented.
  void DisableVFX(TileStateType type);
  // In place of the one that was rented for the state before.
  void AddRentVFX(PooledTypedObject<LandingZoneObject> effect, TileStateType type, bool indestructible);
  // Both are null when nothing is rented for the state.
  LandingZoneObject* GetRentVFX(TileStateType type) const;
  const RentedEffect* TryGetPooledObject(TileStateType type) const;

  void AddRentEnemy(PooledObject enemy);
  void ClearEnemies();
  // Enemies and effects. Unless it is hard, the indestructible effects are only disabled.
  void ClearLandingZoneObjects(bool hard);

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
  const TileViewState* _idleLook;  // may be null
  const TileViewState* _currentLook;
  Tools::Property<bool> _isPassed;
  std::map<TileStateType, RentedEffect> _effects;
  std::vector<PooledObject> _enemies;
  bool _isDisposed = false;
};

using TileViewPtr = std::shared_ptr<TileView>;

}  // namespace Zendrik::Game
