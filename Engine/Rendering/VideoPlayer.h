#pragma once

#include "Engine/Geometry/Placement.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {

class Camera;

// Plays a film. This isn't a video file, but an object that is put into the scene and moves there by its Animation. The
// film ends when its Animation does. During the film, TargetCamera is where the film's child "Viewpoint" is.
//
//   "VideoPlayer": "IntroFilm"
//
// A film that was prepared begins without a delay. If there is no film or no camera, Ended is raised soon after Play.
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
  Placement _placeBeforeFilm;  // where the camera was before the film
  bool _isPreparing = false, _isPrepared = false, _isPlaying = false;
};

}  // namespace Engine
