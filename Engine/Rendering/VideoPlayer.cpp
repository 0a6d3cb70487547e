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

// A film isn't a video file, but an object that is put into the scene and moves there. If it isn't prepared yet, Update
// prepares it, and then calls this function again.
void VideoPlayer::Play() {
  _isPlaying = true;
  const bool canShow = _isPrepared && !_shown && Film && TargetCamera;
  if (!canShow) return;
  _placeBeforeFilm = {TargetCamera->Owner().Position(), TargetCamera->Owner().Rotation()};  // Stop brings it back there
  _shown = TargetCamera->Owner().Scene()->Add(Film->Clone());
  PlaceCamera();  // to where the film has to be seen from
}

// The film itself may move its "Viewpoint".
void VideoPlayer::PlaceCamera() const {
  const Object* const viewpoint = _shown && TargetCamera ? _shown->FindChild("Viewpoint") : nullptr;
  if (!viewpoint) return;
  TargetCamera->Owner().SetPosition(viewpoint->Position());
  TargetCamera->Owner().SetRotation(viewpoint->Rotation());
}

// A film is an object that moves in the scene, and TargetCamera was brought there to see it. Now the camera goes back
// to where it was before.
void VideoPlayer::Stop() {
  _isPreparing = _isPrepared = _isPlaying = false;
  Object* const shown = _shown.Get();
  _shown = nullptr;
  if (!shown) return;
  Destroy(*shown);
  if (!TargetCamera) return;
  TargetCamera->Owner().SetPosition(_placeBeforeFilm.Position);
  TargetCamera->Owner().SetRotation(_placeBeforeFilm.Rotation);
}

bool VideoPlayer::IsFilmRunning() const {
  const Animation* const animation = _shown ? _shown->Find<Animation>() : nullptr;
  return animation && animation->IsPlaying();
}

void VideoPlayer::Update() {
  PlaceCamera();  // the film is an object in the scene, and may move its viewpoint
  // Preparing a film takes no work. But callers of Prepare wait for the event Prepared, so this is raised in the next
  // frame. Until then, the film doesn't count as prepared, and Play only notes that it is wanted.
  const bool wantsToBePrepared = _isPreparing || (_isPlaying && !_isPrepared);
  _isPreparing = false;
  if (wantsToBePrepared) {
    _isPrepared = true;
    if (_isPlaying) Play();  // this time, it shows the film
    Prepared.Raise(*this);
  } else if (_isPlaying && !IsFilmRunning()) {
    _isPlaying = false;  // before the listeners are told, because they may play the next film
    Ended.Raise(*this);
  }
}

}  // namespace Engine
