#pragma once

#include "Engine/Geometry/Placement.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {

class Camera;

// Plays a film, which isn't a video file but an animated template. It lasts as long as the clip that the template's
// Animation plays. While it runs, the camera is moved to where the template's child "Viewpoint" is.
//
//   "VideoPlayer": "IntroFilm"
//
// After Prepare, the film is ready in the next update. If there is no film or no camera, it ends in the update after it
// was started.
class VideoPlayer : public Component {
 public:
  Ref<Object> Film;
  Ref<Camera> TargetCamera;
  Signal<VideoPlayer&> Prepared, Ended;

  void Prepare() { _isPreparing = true; }
  bool IsPrepared() const { return _isPrepared; }
  void Play();
  bool IsPlaying() const { return _isPlaying; }
  void Stop();

  void Update() override;
  void OnDestroyed() override { Stop(); }
  static constexpr Framework::Members<&VideoPlayer::Film> DeclareFields{};

 private:
  bool IsFilmRunning() const;

  void PlaceCamera() const;

  Ref<Object> _shown;
  Placement _ownPlace;  // where the camera was before the film
  bool _isPreparing = false, _isPrepared = false, _isPlaying = false;
};

}  // namespace Engine
