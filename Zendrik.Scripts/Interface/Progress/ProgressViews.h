#pragma once

#include <string>

#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

// Bars that a presenter sets.
namespace Zendrik::Game {

enum class FillProgressType { Vertical, Horizontal };
// By the image's fill, or by its size within its parent.
enum class SmoothAnimationType { Default, ByParentLimit };

// A share from 0 to 1, and as a percentage in a text, where there is one.
class ProgressUIView : public UIView {
 public:
  float Progress() const { return _progress; }
  void SetProgress(float value);
  void SetProgressByParentLimit(float value);

  static void DeclareFields(Framework::Fields<ProgressUIView> fields);

 protected:
  // 0 is sideways.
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
  // At its speed; at once while it is not seen.
  void MoveTo(float target);
  void JumpTo(float target);

  void Update() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<SmoothProgressUIView> fields);

 private:
  void ChangeVisualProgress(float value);

  SmoothAnimationType _smoothAnimationType = SmoothAnimationType::Default;
  float _fillSpeed = 1;  // a second
  float _targetProgress = 0;
};

// From one share towards another, as far as the speed takes it in this frame.
float StepTowards(float from, float to, float speed);

}  // namespace Zendrik::Game
