#include "Engine/Rendering/VideoPlayer.h"

#include <utility>

#include "Engine/Animation/Animation.h"
#include "Engine/Classes/Class.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"

namespace Engine {
namespace {

const Register<VideoPlayer> classes;

}  // namespace

void VideoPlayer::Play() {
  _isPlaying = true;
  if (!_isPrepared || _shown || !Film || !TargetCamera) return;
  _ownPlace = {TargetCamera->Owner().Position(), TargetCamera->Owner().Rotation()};
  _shown = TargetCamera->Owner().Scene()->Add(Film->Clone());
  PlaceCamera();
}

void VideoPlayer::PlaceCamera() const {
  const Object* const viewpoint = _shown && TargetCamera ? _shown->FindChild("Viewpoint") : nullptr;
  if (!viewpoint) return;
  TargetCamera->Owner().SetPosition(viewpoint->Position());
  TargetCamera->Owner().SetRotation(viewpoint->Rotation());
}

void VideoPlayer::Stop() {
  _isPreparing = _isPrepared = _isPlaying = false;
  Object* const shown = std::exchange(_shown, nullptr).Get();
  if (!shown) return;
  Destroy(*shown);
  if (!TargetCamera) return;
  TargetCamera->Owner().SetPosition(_ownPlace.Position);
  TargetCamera->Owner().SetRotation(_ownPlace.Rotation);
}

bool VideoPlayer::IsFilmRunning() const {
  const Animation* const animation = _shown ? _shown->Find<Animation>() : nullptr;
  return animation && animation->IsPlaying();
}

void VideoPlayer::Update() {
  PlaceCamera();
  if (std::exchange(_isPreparing, false) || (_isPlaying && !_isPrepared)) {
    _isPrepared = true;
    if (_isPlaying) Play();
    Prepared.Raise(*this);
  } else if (!IsFilmRunning() && std::exchange(_isPlaying, false)) {
    Ended.Raise(*this);
  }
}

}  // namespace Engine
