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
  // The view calls this command whenever the bar has grown, so that the percentage beside it can be updated.
  SingleCommandAsset ProgressEvaluateValue;

  using Self = LoadingScreenModel;
  static constexpr Members<&Self::IsActive, &Self::ProgressText, &Self::ProgressValue, &Self::VersionText,
                           &Self::EnableProgressPanel, &Self::Animation, &Self::AnimationRoot,
                           &Self::ProgressEvaluateValue>
      DeclareFields;
};

// The first part of the progress bar, the fake progress, simply grows with time, because nobody knows how long the
// start steps take. The rest shows how far the scenes have been loaded.
class LoadingScreenViewModel final : public SingletonViewModel<LoadingScreenModel>,
                                     public ILoadingScreen,
                                     public IScopeStarter<RootLifetimeScope>,
                                     public IScopeTickable<RootLifetimeScope> {
 public:
  LoadingScreenViewModel(const BuildSettings& build, LoadProgressModel& progress)
      : _build(build), _progress(progress) {}

  // Sets the progress back to 0.
  void SetDefault();
  void ShowProgress() { ShowProgressPanel(true); }
  void HideProgress() { ShowProgressPanel(false); }
  // Call this when the game is ready. The screen closes as soon as all scenes have been loaded too.
  void CompleteProgress() override;
  bool IsOnScreen() const override { return IsShowed(); }

  void Show(Completion completion = {}) override;
  void Hide(Completion completion = {}) override;

  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void ScopeTick() override;

 private:
  void HandleInstanceCreation() override;
  bool ReleaseInstanceOnHide() const override { return true; }
  // The back key does nothing, so that it doesn't close a screen that is hidden behind this one.
  void HandleBackButtonInternal() override {}

  void ShowProgressPanel(bool isShown);
  void SetFakeProgress(float filled);
  void ShowStartProgress();
  void ShowSceneProgress();
  void PlayShow();
  void OnEvaluateProgress(const float& value);

  const BuildSettings& _build;
  LoadProgressModel& _progress;
  float _fakeProgressInterpolation = 0;  // how much of the first part of the bar is filled, from 0 to 1
  int _skippedFrames = 0;                // frames in which there was no view yet
  bool _hasProgressPanel = true;
  bool _isGameReady = false;  // set by CompleteProgress
  bool _isProgressComplete = false;
  Subscription _evaluated = Model().ProgressEvaluateValue.Listen(On<&LoadingScreenViewModel::OnEvaluateProgress>(this));
};

}  // namespace Zendrik::Game
