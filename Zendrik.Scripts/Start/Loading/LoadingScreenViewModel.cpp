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

constexpr float FakeProgress = 0.43f;
constexpr float FakeProgressDuration = 2;
constexpr float ApproximatedComplete = 0.99f;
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

void LoadingScreenViewModel::SetDefault() {
  ShowProgress();
  Model().ProgressValue.SetValue(0);
  _progress.Reset();
  MoveRamp(0);
  _isCompleting = _isProgressComplete = false;
}

// What the ramp stands for is done, however far it has come.
void LoadingScreenViewModel::CompleteProgress() {
  _isCompleting = true;
  MoveRamp(1);
}

// Nobody sees the game for as long as the ramp rises, so no step waits for the time of a frame. Whatever takes longer
// waits for a person or for the network.
void LoadingScreenViewModel::MoveRamp(float position) {
  _fakeProgressInterpolation = std::min(position, 1.0f);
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
  // A view that was on its way out is there still.
  CreateInstanceIfRequired([this] { PlayShow(); });
}

void LoadingScreenViewModel::PlayShow() {
  if (const Ref<Engine::Animation>& root = Model().AnimationRoot) root->Play(LoadingScreenAnimationShow);
  if (const Ref<Engine::Animation>& idle = Model().Animation) idle->Play(LoadingScreenAnimationIdle);
}

void LoadingScreenViewModel::Hide(Completion completion) {
  if (const Ref<Engine::Animation>& root = Model().AnimationRoot) root->Play(LoadingScreenAnimationHide);
  if (const Ref<Engine::Animation>& idle = Model().Animation) idle->Stop(LoadingScreenAnimationIdle);
  SingletonViewModel::Hide(std::move(completion));
}

void LoadingScreenViewModel::ScopeTick() {
  if (_isProgressComplete) return;
  if (!InstanceIsActive() && Engine::Time::TargetFrameRate() * SplashScreenSkipSecond > _skippedFrames) {
    ++_skippedFrames;
    return;
  }

  if (_fakeProgressInterpolation < 1) {
    MoveRamp(_fakeProgressInterpolation + Engine::Time::Delta() / FakeProgressDuration);
    return Model().ProgressValue.SetValue(FakeProgress * _fakeProgressInterpolation);
  }
  const float scenes = _progress.Mean();
  _isProgressComplete = _isCompleting && scenes == 1;
  Model().ProgressValue.SetValue(_isProgressComplete ? 1 : std::lerp(FakeProgress, ApproximatedComplete, scenes));
  if (_isProgressComplete) Hide();
}

void LoadingScreenViewModel::OnEvaluateProgress(const float& value) {
  Model().ProgressText.SetValue(fmt::format("{0}%", Framework::ToInteger(value * 100)));
}

}  // namespace Zendrik::Game
