#pragma once

#include "Orvane.AudioEngine/AudioElementModel.h"
#include "Orvane.Tools/Controllers/Controllers.h"

// Bases for a feature whose elements may be played only while the controller that made them is active. It may have a
// second set, which gives way to the first.
namespace AudioCore {

struct BaseAudioImplementModel {
  bool SoundsCreated = false, OtherSoundsCreated = false;

  void Play(AudioElementModel& model) const {
    if (SoundsCreated) model.Play();
  }
  void PlayOther(AudioElementModel& model) const {
    if (OtherSoundsCreated && !SoundsCreated) model.Play();
  }
  // For so many seconds at most.
  void Play(AudioElementModel& model, float duration) const {
    if (duration <= 0 || !SoundsCreated) return;
    model.Data.Duration = duration;
    model.Play();
  }
  void Stop(AudioElementModel& model) const {
    if (SoundsCreated) model.StopAndDrop();
  }
};

class BaseAudioImplementLoadController : public Tools::IController {
 public:
  // The model may be absent; isOut stands for the second set.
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
    if (_model) (_isOut ? _model->OtherSoundsCreated : _model->SoundsCreated) = isCreated;
  }

  BaseAudioImplementModel* _model;
  bool _isOut;
};

}  // namespace AudioCore
