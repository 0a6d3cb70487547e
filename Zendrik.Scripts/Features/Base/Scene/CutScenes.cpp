#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

const Engine::Register<CutSceneControllerMono, BuildingFinalCutSceneDirectorMono, StoryCutScenesMono,
                       StoryFocusPointsMono>
    classes;

// Starts the cut scene, unless only a direct call of StartCutScene may do so.
void CutSceneControllerMono::SetStartCutScene(bool immediately) {
  _immediately = immediately;
  if (PreventStartUntilBuildingComplete) return;
  StartCutScene();
  _cutSceneStarted = true;
}

// Called when the base is shown. A cut scene that was played before shows its end, and any other its beginning. If
// `reset` is true, it shows its beginning in any case.
void CutSceneControllerMono::SetInitialCutSceneState(bool reset) {
  const bool isFirstTime = _cutSceneStateIndex == -1;
  if (isFirstTime || reset) {
    _cutSceneStateIndex = 0;  // not played yet
    RestartCutScene();
  }
  const bool wasPlayed = _cutSceneStateIndex == 1;
  if (wasPlayed) SetStartCutScene(/*immediately=*/true);
}

// Called when the part of the base that this cut scene belongs to appears.
void CutSceneControllerMono::Appear(bool immediately) {
  _cutSceneStateIndex = 1;
  SetStartCutScene(immediately);
}

void CutSceneControllerMono::SpeedUp() {
  throw Framework::NotSupportedError("Speedup not supported for CutSceneControllerMono");
}

// Plays the cut scene after its delay. If only its end has to be shown, there is no delay.
void BuildingFinalCutSceneDirectorMono::StartCutScene() {
  _delay.Stop();
  const bool hasDelay = !Immediately() && Delay > 0;
  if (hasDelay) {
    _delay = StartRoutine(StartLater());
  } else {
    StartCutSceneNow(Immediately());
  }
}

Framework::Awaiter<> BuildingFinalCutSceneDirectorMono::StartLater() {
  co_await Engine::Seconds(Delay);
  StartCutSceneNow(false);
}

// Plays everything that belongs to the cut scene. If `immediately` is true, the animations are at their ends at once.
void BuildingFinalCutSceneDirectorMono::StartCutSceneNow(bool immediately) const {
  for (const auto& animation : Animations) {
    if (immediately) {
      animation->Show({}, 1);
    } else {
      animation->Play();
    }
  }
  if (TweenAnimations) TweenAnimations->Play(immediately);
  for (const auto& particles : ParticleSystems) particles->Play();
}

void BuildingFinalCutSceneDirectorMono::RestartCutScene() {
  _delay.Stop();
  for (const auto& animation : Animations) animation->Show({}, 0);
  if (TweenAnimations) TweenAnimations->StopAndReset();
}

// Returns whether the cut scene is still playing, or is waiting to start.
bool BuildingFinalCutSceneDirectorMono::IsCurrentProcess() const {
  return _delay.IsRunning() || (TweenAnimations && TweenAnimations->IsPlaying()) ||
         std::ranges::any_of(Animations, [](const auto& animation) { return animation->IsPlaying(); }) ||
         std::ranges::any_of(ParticleSystems, [](const auto& particles) { return particles->IsAlive(); });
}

}  // namespace Zendrik::Game
