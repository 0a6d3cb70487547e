#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// Small cut scenes in a base, such as a flag that is raised. They begin when a part of the base appears, or when a
// story starts them. This file also has the points that a story can make the camera look at.
namespace Zendrik::Game {

// Derived classes say what is played.
class CutSceneControllerMono : public Engine::Component, public IProcessableObject {
 public:
  bool PreventStartUntilBuildingComplete = false;  // if true, only a story may start it

  bool CutSceneStarted() const { return _cutSceneStarted; }
  bool Immediately() const { return _immediately; }

  // Starts the cut scene, unless only a story may start it (PreventStartUntilBuildingComplete). If `immediately` is
  // true, only the end of the cut scene is shown.
  void SetStartCutScene(bool immediately);
  virtual void StartCutScene() {}
  // Stops the cut scene, and shows everything as it is before the cut scene.
  virtual void RestartCutScene() {}
  // Called by the part of the base that the cut scene belongs to: SetInitialCutSceneState when the base is shown, and
  // Appear when the part appears.
  void SetInitialCutSceneState(bool reset);
  void Appear(bool immediately);

  bool IsCurrentProcess() const override { return _cutSceneStarted; }
  void SpeedUp() override;

  // Does the same as SetStartCutScene, but also starts those cut scenes that only a story may start.
  void StartByStory(bool immediately);

  static constexpr Members<&CutSceneControllerMono::PreventStartUntilBuildingComplete> DeclareFields;

 private:
  // The values of _cutSceneStateIndex. NeverPrepared: the base hasn't been shown yet. NotPlayed: the part that the cut
  // scene belongs to is still hidden. Played: the part has appeared, and the cut scene with it.
  static constexpr int NeverPrepared = -1, NotPlayed = 0, Played = 1;

  int _cutSceneStateIndex = NeverPrepared;
  bool _cutSceneStarted = false, _immediately = false;
};

class BuildingFinalCutSceneDirectorMono : public CutSceneControllerMono {
 public:
  std::vector<Ref<Engine::Animation>> Animations;
  Ref<DataBinding::TweenAnimationGroup> TweenAnimations;
  std::vector<Ref<Engine::ParticleSystem>> ParticleSystems;
  float Delay = 0;  // in seconds

  void StartCutScene() override;
  void RestartCutScene() override;
  bool IsCurrentProcess() const override;

  using Self = BuildingFinalCutSceneDirectorMono;
  static constexpr MembersAfter<CutSceneControllerMono, &Self::Animations, &Self::TweenAnimations,
                                &Self::ParticleSystems, &Self::Delay>
      DeclareFields{};

 private:
  Framework::Awaiter<> StartLater();
  void StartCutSceneNow(bool immediately) const;

  Engine::Routine _delay;
};

struct StoryCutScenesMono : Engine::Component {
  std::vector<Ref<CutSceneControllerMono>> CutSceneControllers;

  CutSceneControllerMono* TryGet(int index) const {
    return index >= 0 && index < std::ssize(CutSceneControllers) ? CutSceneControllers[index].Get() : nullptr;
  }
  static constexpr Members<&StoryCutScenesMono::CutSceneControllers> DeclareFields;
};

struct FocusPointData {
  Ref<Engine::Object> FocusPoint;
  int Floor = 0;

  static constexpr Members<&FocusPointData::FocusPoint, &FocusPointData::Floor> DeclareFields;
};

struct StoryFocusPointsMono : Engine::Component {
  std::vector<FocusPointData> FocusPointsData;

  const FocusPointData* GetFocusPoint(int index) const {
    return index >= 0 && index < std::ssize(FocusPointsData) ? &FocusPointsData[index] : nullptr;
  }
  static constexpr Members<&StoryFocusPointsMono::FocusPointsData> DeclareFields;
};

}  // namespace Zendrik::Game
