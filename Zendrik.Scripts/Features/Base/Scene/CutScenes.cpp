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
  if (_cutSceneStateIndex == -1 || reset) {
    _cutSceneStateIndex = 0;
    RestartCutScene();
  }
  if (_cutSceneStateIndex == 1) SetStartCutScene(true);
}

void CutSceneControllerMono::Appear(bool immediately) {
  _cutSceneStateIndex = 1;
  SetStartCutScene(immediately);
}

void CutSceneControllerMono::SpeedUp() {
  throw Framework::NotSupportedError("Speedup not supported for CutSceneControllerMono");
}

void BuildingFinalCutSceneDirectorMono::StartCutScene() {
  _delay.Stop();
  if (Immediately() || Delay <= 0) return StartCutSceneNow(Immediately());
  _delay = StartRoutine(StartLater());
}

Framework::Awaiter<> BuildingFinalCutSceneDirectorMono::StartLater() {
  co_await Engine::Seconds(Delay);
  StartCutSceneNow(false);
}

void BuildingFinalCutSceneDirectorMono::StartCutSceneNow(bool immediately) const {
  for (const auto& animation : Animations) immediately ? animation->Show({}, 1) : void(animation->Play());
  if (TweenAnimations) TweenAnimations->Play(immediately);
  for (const auto& particles : ParticleSystems) particles->Play();
}

void BuildingFinalCutSceneDirectorMono::RestartCutScene() {
  _delay.Stop();
  for (const auto& animation : Animations) animation->Show({}, 0);
  if (TweenAnimations) TweenAnimations->StopAndReset();
}

bool BuildingFinalCutSceneDirectorMono::IsCurrentProcess() const {
  return _delay.IsRunning() || (TweenAnimations && TweenAnimations->IsPlaying()) ||
         std::ranges::any_of(Animations, [](const auto& animation) { return animation->IsPlaying(); }) ||
         std::ranges::any_of(ParticleSystems, [](const auto& particles) { return particles->IsAlive(); });
}

}  // namespace Zendrik::Game
