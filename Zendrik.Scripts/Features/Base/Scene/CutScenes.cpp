#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

const Engine::Register<CutSceneControllerMono, BuildingFinalCutSceneDirectorMono, StoryCutScenesMono,
                       StoryFocusPointsMono>
    classes;

void CutSceneControllerMono::SetStartCutScene(bool immediately) {
  _immediately = immediately;
  if (PreventStartUntilBuildingComplete) return;
  StartCutScene();
  _cutSceneStarted = true;
}

void CutSceneControllerMono::SetInitialCutSceneState(bool reset) {
  const bool isFirstVisit = _cutSceneStateIndex == NeverPrepared;
  if (isFirstVisit || reset) {
    _cutSceneStateIndex = NotPlayed;
    RestartCutScene();  // shows the beginning
  }
  if (_cutSceneStateIndex == Played) SetStartCutScene(/*immediately=*/true);  // `immediately` shows only the end
}

void CutSceneControllerMono::Appear(bool immediately) {
  _cutSceneStateIndex = Played;
  SetStartCutScene(immediately);
}

void CutSceneControllerMono::StartByStory(bool immediately) {
  SetStartCutScene(immediately);
  if (!CutSceneStarted()) StartCutScene();  // only a story may start it, so SetStartCutScene hasn't
}

void CutSceneControllerMono::SpeedUp() {
  throw Framework::NotSupportedError("Speedup not supported for CutSceneControllerMono");
}

// Plays the cut scene after its delay. If only the end of the cut scene has to be shown, Immediately returns true, and
// there is no delay.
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

// Plays the cut scene without its delay. If `immediately` is true, shows only its end.
void BuildingFinalCutSceneDirectorMono::StartCutSceneNow(bool immediately) const {
  for (const auto& animation : Animations) {
    if (immediately) {
      animation->Show(/*name=*/{}, /*share=*/1);  // the end of the clip
    } else {
      animation->Play();
    }
  }
  if (TweenAnimations) TweenAnimations->Play(immediately);
  for (const auto& particles : ParticleSystems) particles->Play();  // they have no last picture that could be shown
}

void BuildingFinalCutSceneDirectorMono::RestartCutScene() {
  _delay.Stop();
  for (const auto& animation : Animations) animation->Show({}, 0);  // as before the cut scene
  if (TweenAnimations) TweenAnimations->StopAndReset();
}

bool BuildingFinalCutSceneDirectorMono::IsCurrentProcess() const {
  return _delay.IsRunning() || (TweenAnimations && TweenAnimations->IsPlaying()) ||
         std::ranges::any_of(Animations, [](const auto& animation) { return animation->IsPlaying(); }) ||
         std::ranges::any_of(ParticleSystems, [](const auto& particles) { return particles->IsAlive(); });
}

}  // namespace Zendrik::Game
