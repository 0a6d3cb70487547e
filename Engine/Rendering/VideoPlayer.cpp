#include "Engine/Rendering/VideoPlayer.h"

#include <utility>

#include "Engine/Classes/Class.h"

namespace Engine {
namespace {

const Register<VideoPlayer> classes;

}  // namespace

void VideoPlayer::Update() {
  if (std::exchange(_isPreparing, false) || (_isPlaying && !_isPrepared)) {
    _isPrepared = true;
    Prepared.Raise(*this);
  } else if (std::exchange(_isPlaying, false)) {
    Ended.Raise(*this);
  }
}

}  // namespace Engine
