#include "Orvane.AudioEngine/AudioContainer.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkViewFactory.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

// Plays the sound of a boss that waits ahead of the player.
class BossTileAudioController final : public IStateActivatable<PathState>, public IStateTickable<PathState> {
 public:
  BossTileAudioController(AudioManager& audio, CameraObject& camera, ChunkViewFactory& factory, PathViewManager& views)
      : _audio(audio), _camera(camera), _factory(factory), _views(views) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _chunkCreated =
        _factory.ChunkCreatedTrigger().OnCall.Listen(Framework::On<&BossTileAudioController::OnChunkCreated>(this));
    for (ChunkView* const chunk : _views.CurrentChunkViews()) OnChunkCreated(chunk);
    return Framework::ToAsync();
  }

  // The player hears everything from where the camera is, so the boss becomes louder as the camera comes nearer.
  void StateTick() override {
    if (!_bossTile) return;

    // The boss is gone if the player has passed its tile, or has taken the other way at a fork.
    const bool isGone = _bossTile->IsPassed().Value() || _bossTile->IsDisposed();
    if (isGone) {
      ResetSound();
      return;
    }
    if (_audio.Model()) _audio.Model()->Listener->SetPosition(_camera.Position(), /*rotation=*/{});
  }

  void StateDeactivate() override {
    _chunkCreated = {};
    ResetSound();
  }

 private:
  const std::string& Sound() const { return _audio.References.TileAudioDescription.TileBossSound.Key; }

  void OnChunkCreated(ChunkView* const& chunk) {
    const auto& tiles = chunk->GetTiles();
    const auto typeOf = [](const TileViewPtr& tile) { return tile->Tile().ChunkType; };
    const auto boss = std::ranges::find(tiles, Shared::ChunkType::Boss, typeOf);
    const bool isBossWaiting = boss != tiles.end() && !(*boss)->IsPassed().Value();
    if (!isBossWaiting) return;

    if (_bossTile) ResetSound();  // only the boss that was shown last makes a sound
    _bossTile = *boss;
    _audio.PlayAtPosition(AudioGroupType::Tiles, Sound(), _bossTile->Position());
  }

  // The listener, which StateTick has moved along with the camera, goes back to its usual place.
  void ResetSound() {
    _bossTile = nullptr;
    _audio.Stop(AudioGroupType::Tiles, Sound());
    if (_audio.Model() && _audio.Model()->Listener) _audio.Model()->Listener->SetZero();
  }

  AudioManager& _audio;
  CameraObject& _camera;
  ChunkViewFactory& _factory;
  PathViewManager& _views;
  TileViewPtr _bossTile;
  Framework::Subscription _chunkCreated;
};

const Services<BossTileAudioController> services;

}  // namespace Zendrik::Game
