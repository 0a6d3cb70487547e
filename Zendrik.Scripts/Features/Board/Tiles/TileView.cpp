#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"

#include <fmt/format.h>

#include <utility>

#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Zendrik.Scripts/Features/Board/Actors/Chests.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TilePushMono.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewFactory.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {

TileView::TileView(int tileId, const Shared::TileDescription& tile, PooledTypedObject<TilePushMono> object,
                   const TileViewStatesProvider& looks, AudioManager& audio, NavigationSystem& navigation)
    : _tileId(tileId),
      _tile(tile),
      _object(std::move(object)),
      _position(_object.Instance->Position()),
      _rotation(_object.Instance->Rotation()),
      _looks(looks),
      _audio(audio),
      _navigation(navigation),
      _defaultLook(&looks.LookOf(tile)),
      _idleLook(looks.Find(tile.IdleViewDescription)),
      _currentLook(_defaultLook) {
  _object.Component->Init(*_defaultLook);
}

void TileView::ThrowIfDisposed() const {
  if (!_isDisposed) return;
  throw Framework::InvalidOperationError(
      fmt::format("Cannot access a disposed object: tile {}:{}", _tileId, _tile.Id()));
}

Engine::Object& TileView::GetTransform() const {
  ThrowIfDisposed();
  return *_object.Instance;
}

void TileView::PlayShow() {
  if (_isPassed.Value() || _isDisposed) return;
  _currentLook = _defaultLook;
  _object.Component->PlayAnimationShow(*_currentLook, [this] { ShowIdle(); });
  for (const auto& [type, effect] : _effects) effect.Object.Component->Init();
}

// Called when the tile has appeared.
void TileView::ShowIdle() {
  if (!_idleLook) return;
  _currentLook = _idleLook;
  _object.Component->PlayAnimationShow(*_currentLook);
}

// A tile on which the player has been has lost its colours already.
void TileView::PlayHide() {
  if (_isPassed.Value() || _isDisposed) return;
  _currentLook = _defaultLook;
  _object.Component->PlayAnimationHide(*_currentLook, /*immediately=*/false);
  for (const auto& [type, effect] : _effects) effect.Object.Component->DisableObject(/*immediately=*/false);
}

// Called when the player walks over the tile, or has chosen the other way at a fork. The tile then loses its colours.
void TileView::SetPass(bool immediately) {
  ThrowIfDisposed();

  // If the tile has lost its colours before, the animation would bring them back for a moment.
  const bool wouldShowColours = _isPassed.Value() && !immediately;
  if (wouldShowColours) return;
  _isPassed.SetValue(true);
  _currentLook = _defaultLook;  // some tiles have another look while they wait for the player (_idleLook)
  _object.Component->PlayAnimationPass(*_currentLook, immediately);
}

// Called when the player stops on the tile.
Framework::Awaiter<> TileView::PlayStand(Framework::CancellationToken token) {
  ThrowIfDisposed();
  _isPassed.SetValue(true);
  _currentLook = _defaultLook;
  return _object.Component->PlayAnimationStand(*_currentLook, std::move(token));
}

// Replaces one of the tile's two looks: it appears with the look Default, and then changes to Idle. The player sees the
// new look when the tile plays its next animation.
bool TileView::TrySetViewState(State state, std::string_view lookKey) {
  ThrowIfDisposed();
  const TileViewState* const look = _looks.Find(lookKey);
  if (!look) return false;

  const TileViewState*& replaced = state == State::Default ? _defaultLook : _idleLook;
  const bool isCurrent = _currentLook == replaced;
  replaced = look;
  if (isCurrent) _currentLook = look;
  return true;
}

const TileVFXData* TileView::GetVFXByType(TileStateType event) const {
  return _currentLook->TileVFXPrefabs.Find(event);
}

// Shows the effect that the tile has for this event, such as smoke when a fight starts.
bool TileView::TrySpawnVFX(TileStateType event, PoolManager& pools, bool activate) {
  DisableVFX(event);  // fades out earlier effects that have to end with this event
  const TileVFXData* const data = GetVFXByType(event);
  if (!data || data->AssetReference.Key.empty()) return false;

  const auto effect = pools.Rent<LandingZoneObject>(data->AssetReference, activate);
  AddRentVFX(effect, event, data->Indestructible);
  effect.Component->Init({&GetTransform(), &_audio, &_navigation, data->DistanceToSpawn});

  // Some effects let prizes fly to the character. In its last use, such an effect may have let them start from a fallen
  // enemy.
  const auto* const flyingPrizes = dynamic_cast<AutoRewardLandingObject*>(effect.Component.Get());
  if (flyingPrizes) flyingPrizes->SetOriginalEmitterPosition();
  return true;
}

void TileView::DisableVFX(TileStateType event) {
  for (const TileStateType ended : _currentLook->GetDisableVFXByType(event)) {
    LandingZoneObject* const effect = GetRentVFX(ended);
    if (effect) effect->DisableObject(/*immediately=*/false);
  }
}

void TileView::AddRentVFX(PooledTypedObject<LandingZoneObject> effect, TileStateType event, bool indestructible) {
  ThrowIfDisposed();
  const RentedEffect earlier = std::exchange(_effects[event], {std::move(effect), indestructible});
  earlier.Object.Return();
}

LandingZoneObject* TileView::GetRentVFX(TileStateType event) const {
  ThrowIfDisposed();
  const RentedEffect* const effect = TryGetPooledObject(event);
  return effect ? effect->Object.Component.Get() : nullptr;
}

const TileView::RentedEffect* TileView::TryGetPooledObject(TileStateType event) const {
  const auto found = _effects.find(event);
  return found == _effects.end() ? nullptr : &found->second;
}

void TileView::AddRentEnemy(PooledObject enemy) {
  ThrowIfDisposed();
  _enemies.push_back(std::move(enemy));
}

void TileView::ClearEnemies() {
  ThrowIfDisposed();
  for (const PooledObject& enemy : std::exchange(_enemies, {})) enemy.Return();
}

void TileView::ClearLandingZoneObjects(bool isTileRemoved) {
  ClearEnemies();
  for (const auto& [event, effect] : std::exchange(_effects, {})) {
    const bool isKept = effect.IsIndestructible && !isTileRemoved;  // for its next use
    if (isKept) {
      effect.Object.Component->DisableObject(/*immediately=*/true);
      _effects.emplace(event, effect);
    } else {
      effect.Object.Return();
    }
  }
}

// Called when the tile's chunk is removed from the board.
void TileView::Dispose() {
  ClearLandingZoneObjects(/*isTileRemoved=*/true);
  if (_object.Component) _object.Component->CancelShow();
  _object.Return();
  _isDisposed = true;
}

}  // namespace Zendrik::Game
