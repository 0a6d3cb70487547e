#pragma once

#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {

class Camera;

// There is no film to play and nothing to decode one: a video is prepared in the next update, and ends in the update
// after it was started.
class VideoPlayer : public Component {
 public:
  Ref<Camera> TargetCamera;
  Signal<VideoPlayer&> Prepared, Ended;

  void Prepare() { _isPreparing = true; }
  bool IsPrepared() const { return _isPrepared; }
  void Play() { _isPlaying = true; }
  bool IsPlaying() const { return _isPlaying; }
  void Stop() { _isPreparing = _isPrepared = _isPlaying = false; }

  void Update() override;

 private:
  bool _isPreparing = false, _isPrepared = false, _isPlaying = false;
};

}  // namespace Engine
