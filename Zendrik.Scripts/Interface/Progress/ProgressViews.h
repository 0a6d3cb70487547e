#pragma once

#include <string>

#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

// Progress bars whose value is set by a presenter.
namespace Zendrik::Game {

enum class FillProgressType { Vertical, Horizontal };
// How a bar shows its value: by how much of its image is filled (Default), or by the image's size within its parent.
enum class SmoothAnimationType { Default, ByParentLimit };

// The value goes from 0 to 1.
class ProgressUIView : public UIView {
 public:
  float Progress() const { return _progress; }
  // SetProgress shows the value by how much of the image is filled, and SetProgressByParentLimit by the size of the
  // image.
  void SetProgress(float value);
  void SetProgressByParentLimit(float value);

  static void DeclareFields(Framework::Fields<ProgressUIView> fields);

 protected:
  virtual void SetProgressAlong(int axis, float value) { Resize(*_progressBar, axis, value); }
  static void Resize(Engine::Image& bar, int axis, float shareOfParent);

 private:
  void Record(float value);

  Ref<Engine::Image> _progressBar;
  Ref<Engine::Text> _valueText;
  std::string _postfix;
  FillProgressType _fillProgressType = FillProgressType::Horizontal;
  float _progress = 0;
};

class SmoothProgressUIView : public ProgressUIView {
 public:
  float TargetProgress() const { return _targetProgress; }
  void MoveTo(float target);
  void JumpTo(float target);

  void Update() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<SmoothProgressUIView> fields);

 private:
  void ChangeVisualProgress(float value);

  SmoothAnimationType _smoothAnimationType = SmoothAnimationType::Default;
  float _fillSpeed = 1;  // how much the value changes in a second
  float _targetProgress = 0;
};

// Call this in each frame to change a value gradually. `speed` is how much it changes in a second.
float StepTowards(float from, float to, float speed);

}  // namespace Zendrik::Game
