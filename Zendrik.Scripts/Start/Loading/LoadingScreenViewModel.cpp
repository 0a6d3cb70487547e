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

constexpr float FakeProgress = 0.43f;          // the first part of the bar, which only grows with time
constexpr float FakeProgressDuration = 2;      // seconds until this part is full
constexpr float ApproximatedComplete = 0.99f;  // how far the loaded scenes fill the bar, until the game is ready
constexpr double SplashScreenSkipSecond = 1.67;

constexpr std::string_view LoadingScreenAnimationShow = "LoadingScreenAnimationShow";
constexpr std::string_view LoadingScreenAnimationIdle = "LoadingScreenAnimationIdle";
constexpr std::string_view LoadingScreenAnimationHide = "LoadingScreenAnimationHide";

const Services<LoadingScreenViewModel> services;

}  // namespace

Awaiter<> LoadingScreenViewModel::ScopeStartAsync(CancellationToken) {
  Show();
  SetFakeProgress(0);
  return Framework::ToAsync();
}

// Called when the game reloads.
void LoadingScreenViewModel::SetDefault() {
  ShowProgress();
  Model().ProgressValue.SetValue(0);
  _progress.Reset();   // empties the second part of the bar, which shows how much of the scenes is loaded
  SetFakeProgress(0);  // empties the first part, which only grows with time
  _isGameReady = _isProgressComplete = false;
}

// All start steps are done, so the part of the bar that stands for them is full now.
void LoadingScreenViewModel::CompleteProgress() {
  _isGameReady = true;
  SetFakeProgress(1);
}

// The first part of the progress bar only grows with time.
void LoadingScreenViewModel::SetFakeProgress(float filled) {
  _fakeProgressInterpolation = std::min(filled, 1.0f);
  // While IsCovered is true, frames follow each other quickly, so that the start steps are done sooner.
  Engine::Screen::IsCovered = filled < 1;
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
  // If the screen was just being hidden, its old view is still there.
  CreateInstanceIfRequired([this] { PlayShow(); });
}

void LoadingScreenViewModel::PlayShow() {
  const Ref<Engine::Animation>& root = Model().AnimationRoot;
  const Ref<Engine::Animation>& picture = Model().Animation;
  if (root) root->Play(LoadingScreenAnimationShow);
  if (picture) picture->Play(LoadingScreenAnimationIdle);
}

void LoadingScreenViewModel::Hide(Completion completion) {
  const Ref<Engine::Animation>& root = Model().AnimationRoot;
  const Ref<Engine::Animation>& picture = Model().Animation;
  if (root) root->Play(LoadingScreenAnimationHide);
  if (picture) picture->Stop(LoadingScreenAnimationIdle);

  // This plays a clip of the view that lasts as long as the animation above, and only then switches the view off.
  SingletonViewModel::Hide(std::move(completion));
}

void LoadingScreenViewModel::ScopeTick() {
  if (_isProgressComplete) return;

  // The bar waits until the player can see it, but at most for 1.67 seconds, which are counted in frames.
  const bool isVisible = InstanceIsActive();
  const bool canWaitLonger = _skippedFrames < Engine::Time::TargetFrameRate() * SplashScreenSkipSecond;
  if (!isVisible && canWaitLonger) {
    ++_skippedFrames;
    return;
  }

  // The first part of the bar only grows with time, because nobody knows how long the start steps take.
  const bool isFirstPartGrowing = _fakeProgressInterpolation < 1;
  if (isFirstPartGrowing) {
    ShowStartProgress();
  } else {
    ShowSceneProgress();
  }
}

// This part is full after two seconds. It then takes up 43 % of the bar.
void LoadingScreenViewModel::ShowStartProgress() {
  SetFakeProgress(_fakeProgressInterpolation + Engine::Time::Delta() / FakeProgressDuration);
  Model().ProgressValue.SetValue(FakeProgress * _fakeProgressInterpolation);
}

// The first part of the bar is full now, and the second one shows how much of the scenes is loaded.
void LoadingScreenViewModel::ShowSceneProgress() {
  const float sceneProgress = _progress.Mean();
  _isProgressComplete = _isGameReady && sceneProgress == 1;
  if (_isProgressComplete) {
    Model().ProgressValue.SetValue(1);
    Hide();
  } else {
    // The bar stops at 99 % until the game is ready.
    Model().ProgressValue.SetValue(std::lerp(FakeProgress, ApproximatedComplete, sceneProgress));
  }
}

void LoadingScreenViewModel::OnEvaluateProgress(const float& value) {
  Model().ProgressText.SetValue(fmt::format("{0}%", Framework::ToInteger(value * 100)));
}

}  // namespace Zendrik::Game
