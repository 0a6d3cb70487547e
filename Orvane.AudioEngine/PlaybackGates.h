#pragma once

#include "Orvane.AudioEngine/AudioElementModel.h"
#include "Orvane.Tools/Controllers/Controllers.h"

// A feature can have two sets of sounds, each with a controller that creates them:
//
//   the first set    Play plays these sounds, but only while the first controller is active.
//   the second set   PlayOther plays these sounds, but only while the second controller is active and the first isn't.
//
// The game doesn't use this yet.
namespace AudioCore {

// Plays and stops the feature's sounds. Play and Stop do nothing while the first controller isn't active. PlayOther is
// for the sounds of the second controller, and does nothing while the first controller is active.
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

// The base of both controllers.
class BaseAudioImplementLoadController : public Tools::IController {
 public:
  // `isOut` is false for the feature's first controller, and true for its second one. The model may be null.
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
