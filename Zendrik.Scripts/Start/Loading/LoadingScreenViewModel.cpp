#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

#include <fmt/format.h>

#include <cmath>

#include "Engine/Animation/Animation.h"
#include "Engine/Application/Screen.h"
#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"
#include "Zendrik.Scripts/Start/Loading/LoadProgressModel.h"

namespace Zendrik::Game {
namespace {

constexpr float FakeProgress = 0.43f;          // how much of the bar the ramp fills
constexpr float FakeProgressDuration = 2;      // seconds that the ramp takes
constexpr float ApproximatedComplete = 0.99f;  // how far the loaded scenes fill the bar, until the game is ready
constexpr double SplashScreenSkipSecond = 1.67;

constexpr std::string_view LoadingScreenAnimationShow = "LoadingScreenAnimationShow";
constexpr std::string_view LoadingScreenAnimationIdle = "LoadingScreenAnimationIdle";
constexpr std::string_view LoadingScreenAnimationHide = "LoadingScreenAnimationHide";

const Services<LoadingScreenViewModel> services;

}  // namespace

Awaiter<> LoadingScreenViewModel::ScopeStartAsync(CancellationToken) {
  Show();
  MoveRamp(0);
  return Framework::ToAsync();
}

// Is called when the game reloads. Sets the progress bar back to its beginning, and forgets that the game was ready.
void LoadingScreenViewModel::SetDefault() {
  ShowProgress();
  Model().ProgressValue.SetValue(0);
  _progress.Reset();
  MoveRamp(0);
  _isCompleting = _isProgressComplete = false;
}

// Called when the game is ready, and all start steps are done. So the ramp, which is the part of the progress bar for
// the start steps, jumps to its end.
void LoadingScreenViewModel::CompleteProgress() {
  _isCompleting = true;
  MoveRamp(1);
}

// Sets how far the ramp has come, from 0 to 1. The ramp is the part of the progress bar that grows with time.
void LoadingScreenViewModel::MoveRamp(float position) {
  _fakeProgressInterpolation = std::min(position, 1.0f);
  // During the ramp, frames are run as fast as possible, because the start steps need many. If the steps take longer
  // than the ramp, they wait for the player or for the network, and faster frames wouldn't help.
  Engine::Screen::IsCovered = position < 1;
}

void LoadingScreenViewModel::ShowProgressPanel(bool isShown) {
  _hasProgressPanel = isShown;
  Model().EnableProgressPanel.SetValue(isShown);
}

void LoadingScreenViewModel::HandleInstanceCreation() {
  Model().VersionText.SetValue(fmt::format("{0} {1}", _build.ApplicationVersion, _build.BuildNumber));
  ShowProgressPanel(_hasProgressPanel);
}

void LoadingScreenViewModel::Show(Completion completion) {
  SingletonViewModel::Show(std::move(completion));
  // If the screen was just being hidden, its old view still exists. The clip with which the screen appears has to be
  // played in this case too.
  CreateInstanceIfRequired([this] { PlayShow(); });
}

void LoadingScreenViewModel::PlayShow() {
  const Ref<Engine::Animation>& root = Model().AnimationRoot;
  const Ref<Engine::Animation>& picture = Model().Animation;
  if (root) root->Play(LoadingScreenAnimationShow);
  if (picture) picture->Play(LoadingScreenAnimationIdle);
}

// Lets the loading screen disappear with a clip, and stops the clip of its picture.
void LoadingScreenViewModel::Hide(Completion completion) {
  const Ref<Engine::Animation>& root = Model().AnimationRoot;
  const Ref<Engine::Animation>& picture = Model().Animation;
  if (root) root->Play(LoadingScreenAnimationHide);
  if (picture) picture->Stop(LoadingScreenAnimationIdle);
  SingletonViewModel::Hide(std::move(completion));
}

// Is called in each frame. Moves the progress bar, and hides the screen when the game is loaded.
void LoadingScreenViewModel::ScopeTick() {
  if (_isProgressComplete) return;

  // The view of this screen first has to be loaded. The bar doesn't move before the player sees it, unless the view
  // takes longer than SplashScreenSkipSecond to load.
  const double mostSkippedFrames = Engine::Time::TargetFrameRate() * SplashScreenSkipSecond;
  if (!InstanceIsActive() && mostSkippedFrames > _skippedFrames) {
    ++_skippedFrames;
    return;
  }

  // The first 43 % of the bar (FakeProgress) only grow with time, because nobody knows how long the start steps take.
  // MoveRamp stores in _fakeProgressInterpolation how far this part has come, from 0 to 1.
  if (_fakeProgressInterpolation < 1) {
    MoveRamp(_fakeProgressInterpolation + Engine::Time::Delta() / FakeProgressDuration);
    return Model().ProgressValue.SetValue(FakeProgress * _fakeProgressInterpolation);
  }

  // The rest of the bar shows how far the scenes are loaded. It stops at 99 % until the game has also said that it is
  // ready: CompleteProgress then sets _isCompleting.
  const float sceneProgress = _progress.Mean();
  _isProgressComplete = _isCompleting && sceneProgress == 1;
  if (_isProgressComplete) {
    Model().ProgressValue.SetValue(1);
    Hide();
  } else {
    Model().ProgressValue.SetValue(std::lerp(FakeProgress, ApproximatedComplete, sceneProgress));
  }
}

void LoadingScreenViewModel::OnEvaluateProgress(const float& value) {
  Model().ProgressText.SetValue(fmt::format("{0}%", Framework::ToInteger(value * 100)));
}

}  // namespace Zendrik::Game
