#pragma once

#include "Engine/Geometry/Placement.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {

class Camera;

// Plays a film: a template that lasts as long as the clip that its Animation plays by itself. Its child "Viewpoint" is
// where the camera is meanwhile. It is prepared in the next update. Without a film or a camera it ends in the update
// after it was started.
//
//   "VideoPlayer": "IntroFilm"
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
  Placement _ownPlace;  // of the camera
  bool _isPreparing = false, _isPrepared = false, _isPlaying = false;
};

}  // namespace Engine
