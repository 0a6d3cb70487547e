#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

const Engine::Register<CutSceneControllerMono, BuildingFinalCutSceneDirectorMono, StoryCutScenesMono,
                       StoryFocusPointsMono>
    classes;

// Starts the cut scene, unless only a story may start it (PreventStartUntilBuildingComplete). If `immediately` is true,
// only the end of the cut scene is shown.
void CutSceneControllerMono::SetStartCutScene(bool immediately) {
  _immediately = immediately;
  if (PreventStartUntilBuildingComplete) return;
  StartCutScene();
  _cutSceneStarted = true;
}

// Called whenever the base is shown. The first time, or if `reset` is true, shows everything as it is before the cut
// scene. If the cut scene was played at an earlier visit, shows its end.
void CutSceneControllerMono::SetInitialCutSceneState(bool reset) {
  const bool isFirstVisit = _cutSceneStateIndex == NeverPrepared;
  if (isFirstVisit || reset) {
    _cutSceneStateIndex = NotPlayed;
    RestartCutScene();  // shows the beginning
  }
  if (_cutSceneStateIndex == Played) SetStartCutScene(/*immediately=*/true);  // shows the end
}

// Called when the part of the base that this cut scene belongs to appears: starts the cut scene.
void CutSceneControllerMono::Appear(bool immediately) {
  _cutSceneStateIndex = Played;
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

// Plays the animations and the particles of the cut scene. If `immediately` is true, the animations are at their end at
// once. The particles are played in any case.
void BuildingFinalCutSceneDirectorMono::StartCutSceneNow(bool immediately) const {
  for (const auto& animation : Animations) {
    if (immediately) {
      animation->Show(/*name=*/{}, /*share=*/1);
    } else {
      animation->Play();
    }
  }
  if (TweenAnimations) TweenAnimations->Play(immediately);
  for (const auto& particles : ParticleSystems) particles->Play();
}

// Stops the cut scene, and shows everything as it is before the cut scene.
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
