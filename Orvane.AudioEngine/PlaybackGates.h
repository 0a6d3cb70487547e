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

// Plays and stops the sounds of a feature. A feature can have two sets of sounds: Play and Stop are for the first set,
// and PlayOther is for the second one. These functions do nothing while their set isn't in use. If both sets have been
// created, only the first one is in use.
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

// The base class of both controllers.
class BaseAudioImplementLoadController : public Tools::IController {
 public:
  // This controller creates one of the two sets of sounds that a feature can have. Pass false as `isOut` for the first
  // set, and true for the second one. The model may be null.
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
