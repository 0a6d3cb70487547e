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
  _shown = TargetCamera->Owner().Scene()->Add(Film->Clone());
  if (Object* const viewpoint = _shown->FindChild("Viewpoint")) {
    viewpoint->SetPosition(TargetCamera->Owner().Position());
    viewpoint->SetRotation(TargetCamera->Owner().Rotation());
  }
}

void VideoPlayer::Stop() {
  _isPreparing = _isPrepared = _isPlaying = false;
  if (Object* const shown = std::exchange(_shown, nullptr).Get()) Destroy(*shown);
}

bool VideoPlayer::IsFilmRunning() const {
  const Animation* const animation = _shown ? _shown->Find<Animation>() : nullptr;
  return animation && animation->IsPlaying();
}

void VideoPlayer::Update() {
  if (std::exchange(_isPreparing, false) || (_isPlaying && !_isPrepared)) {
    _isPrepared = true;
    if (_isPlaying) Play();
    Prepared.Raise(*this);
  } else if (!IsFilmRunning() && std::exchange(_isPlaying, false)) {
    Ended.Raise(*this);
  }
}

}  // namespace Engine
