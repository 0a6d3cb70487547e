#pragma once

#include "Orvane.AudioEngine/AudioElementModel.h"
#include "Orvane.Tools/Controllers/Controllers.h"

// Lets code play the sounds of a feature without asking whether they have been created. One controller creates the
// feature's sounds, and another one may create a second set:
//
//   Play        plays a sound of the first set, but only while the first controller is active.
//   PlayOther   plays a sound of the second set, but only while the second controller is active and the first isn't.
//
// The game doesn't use this yet.
namespace AudioCore {

struct BaseAudioImplementModel {
  bool SoundsCreated = false;       // whether the first controller is active
  bool OtherSoundsCreated = false;  // whether the second one is

  void Play(AudioElementModel& model) const {
    if (SoundsCreated) model.Play();
  }
  void PlayOther(AudioElementModel& model) const {
    if (OtherSoundsCreated && !SoundsCreated) model.Play();
  }
  // Plays the sound for at most `duration` seconds.
  void Play(AudioElementModel& model, float duration) const {
    if (duration <= 0 || !SoundsCreated) return;
    model.Data.Duration = duration;
    model.Play();
  }
  void Stop(AudioElementModel& model) const {
    if (SoundsCreated) model.StopAndDrop();
  }
};

// While this controller is active, the BaseAudioImplementModel lets its sounds be played.
class BaseAudioImplementLoadController : public Tools::IController {
 public:
  // `isOut` is true if this controller creates the second set of sounds, which PlayOther plays. `model` may be null.
  BaseAudioImplementLoadController(BaseAudioImplementModel* model, bool isOut) : _model(model), _isOut(isOut) {}

  void Activate() override {
    OnActivate();
    SetCreated(true);
  }
  void Deactivate() override {
    SetCreated(false);
    OnDeactivate();
  }

 protected:
  virtual void OnActivate() = 0;
  virtual void OnDeactivate() = 0;

 private:
  void SetCreated(bool isCreated) {
    if (!_model) return;
    bool& created = _isOut ? _model->OtherSoundsCreated : _model->SoundsCreated;
    created = isCreated;
  }

  BaseAudioImplementModel* _model;
  bool _isOut;
};

}  // namespace AudioCore
