#pragma once

#include "Engine/Animation/Animation.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

struct BuildSettings;
class LoadProgressModel;

struct LoadingScreenModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, EnableProgressPanel;
  StringReactivePropertyAsset ProgressText, VersionText;
  SingleReactivePropertyAsset ProgressValue;
  AnimationReactivePropertyAsset Animation, AnimationRoot;
  SingleCommandAsset ProgressEvaluateValue;  // what the view shows of it

  using Self = LoadingScreenModel;
  static constexpr Members<&Self::IsActive, &Self::ProgressText, &Self::ProgressValue, &Self::VersionText,
                           &Self::EnableProgressPanel, &Self::Animation, &Self::AnimationRoot,
                           &Self::ProgressEvaluateValue>
      DeclareFields;
};

// Covers the game from the launch, and from each reload, until the first state of the session is ready. The start steps
// have no measure, so a ramp stands in for them; the scenes fill the rest of the bar.
class LoadingScreenViewModel final : public SingletonViewModel<LoadingScreenModel>,
                                     public ILoadingScreen,
                                     public IScopeStarter<RootLifetimeScope>,
                                     public IScopeTickable<RootLifetimeScope> {
 public:
  LoadingScreenViewModel(const BuildSettings& build, LoadProgressModel& progress)
      : _build(build), _progress(progress) {}

  // Back to the beginning.
  void SetDefault();
  void ShowProgress() { ShowProgressPanel(true); }
  void HideProgress() { ShowProgressPanel(false); }
  void CompleteProgress() override;
  bool IsOnScreen() const override { return IsShowed(); }

  void Show(Completion completion = {}) override;
  void Hide(Completion completion = {}) override;

  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void ScopeTick() override;

 private:
  void HandleInstanceCreation() override;
  bool ReleaseInstanceOnHide() const override { return true; }
  // The key closes nothing beneath it.
  void HandleBackButtonInternal() override {}

  void ShowProgressPanel(bool isShown);
  void MoveRamp(float position);
  void PlayShow();
  void OnEvaluateProgress(const float& value);

  const BuildSettings& _build;
  LoadProgressModel& _progress;
  float _fakeProgressInterpolation = 0;
  int _skippedFrames = 0;
  bool _hasProgressPanel = true;
  bool _isCompleting = false;
  bool _isProgressComplete = false;
  Subscription _evaluated = Model().ProgressEvaluateValue.Listen(On<&LoadingScreenViewModel::OnEvaluateProgress>(this));
};

}  // namespace Zendrik::Game
