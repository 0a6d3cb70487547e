#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// What parts and stories set going in a base, and where stories look.
namespace Zendrik::Game {

class CutSceneControllerMono : public Engine::Component, public IProcessableObject {
 public:
  bool PreventStartUntilBuildingComplete = false;  // then only StartCutScene itself starts it

  bool CutSceneStarted() const { return _cutSceneStarted; }
  bool Immediately() const { return _immediately; }

  void SetStartCutScene(bool immediately);
  virtual void StartCutScene() {}
  virtual void RestartCutScene() {}
  // For the part that it is linked to.
  void SetInitialCutSceneState(bool reset);
  void Appear(bool immediately);

  bool IsCurrentProcess() const override { return _cutSceneStarted; }
  void SpeedUp() override;

  static constexpr Members<&CutSceneControllerMono::PreventStartUntilBuildingComplete> DeclareFields;

 private:
  int _cutSceneStateIndex = -1;  // 0 reset, 1 shown
  bool _cutSceneStarted = false, _immediately = false;
};

class BuildingFinalCutSceneDirectorMono : public CutSceneControllerMono {
 public:
  std::vector<Ref<Engine::Animation>> Animations;
  Ref<DataBinding::TweenAnimationGroup> TweenAnimations;
  std::vector<Ref<Engine::ParticleSystem>> ParticleSystems;
  float Delay = 0;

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

  // Null outside the list.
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

  // Null outside the list.
  const FocusPointData* GetFocusPoint(int index) const {
    return index >= 0 && index < std::ssize(FocusPointsData) ? &FocusPointsData[index] : nullptr;
  }
  static constexpr Members<&StoryFocusPointsMono::FocusPointsData> DeclareFields;
};

}  // namespace Zendrik::Game
