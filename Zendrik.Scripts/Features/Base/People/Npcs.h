#pragma once

#include <optional>

#include "Engine/Animation/Animator.h"
#include "Engine/Objects/Object.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Npc/NpcClickHandlerMono.h"

// The people of a base. Each sets out when something has been built, walks to its place, turns, and stays there at
// some work or at rest. The walk itself is that of its animator's states; see NpcBehaviours.h.
namespace Zendrik::Game {

class BuilderMono;
class BuildingAbstractPartMono;

class NpcControllerMono : public Engine::Component {
 public:
  Ref<Engine::Animator> NpcAnimator;
  int BuildingIndex = 0;
  int IdleAnimAmount = 1;
  float WaitAfterCompleteBuildingTime = 0;
  int SplineIndex = 0;  // among those of a story's people
  float MoveSpeed = 0.8f;
  bool HasActionAfterCompleteBuilding = false;
  Ref<Engine::Object> LookBefore, LookAfter;  // swapped by its clips

  // The target, if there is one, is what it faces in the end.
  void PrepareSpline(Engine::Spline spline, Engine::Object* target, bool immediately);
  void SetMovementComplete() const;
  // Once in its life.
  void BuildingCompletedBehaviour(bool immediately);
  void CompleteAction(bool immediately) const;
  // The plain idle and any other take turns.
  void SetRandomIdle();
  void OnCompleteActionNpc() { ShowLook(true); }
  void OnIdleActionNpc() { ShowLook(false); }
  void Deactivate() const { Owner().SetActive(false); }

  void OnCreated() override;
  void OnEnabled() override;
  static void DeclareFields(Framework::Fields<NpcControllerMono> fields);
  static void DeclareMethods(Engine::Methods<NpcControllerMono> methods);

 private:
  Framework::Awaiter<> CompleteLater();
  void ShowLook(bool isAfter) const;

  std::optional<Engine::Spline> _preparedSpline;
  Ref<Engine::Object> _preparedTarget;
  int _currentIdleIndex = 0;
  bool _wasInitialized = false;
  std::vector<Framework::Subscription> _idleEntered;
};

// A walker: one who comes with a part, talks when tapped, and may bring the gift.
class NpcContainerMono : public Engine::Component {
 public:
  Ref<Game::NpcControllerMono> NpcControllerMono;
  Ref<Engine::SplineContainer> NpcPath;
  Ref<Engine::Object> FinalActionDirection;
  Ref<NpcClickHandlerMono> ClickHandler;

  bool WasInitialized = false;  // it has set out

  bool IsActiveNpc() const { return NpcControllerMono->Owner().IsActiveInScene(); }
  void StartNpcBehaviour(bool immediately);

  using Self = NpcContainerMono;
  static constexpr Members<&Self::NpcControllerMono, &Self::NpcPath, &Self::FinalActionDirection, &Self::ClickHandler>
      DeclareFields;
};

struct NpcContainersPartCouple {
  Ref<NpcContainerMono> NpcWalker;
  Ref<BuildingAbstractPartMono> WalkInitializerPart;

  static void DeclareFields(Framework::Fields<NpcContainersPartCouple> fields);
};

struct NpcContainersHolderMono : Engine::Component {
  std::vector<NpcContainersPartCouple> NpcWalkers;  // by building

  void LinkNpcToBuilderPart() const;
  void HideNpcForHeistAndRaid() const;

  static constexpr Members<&NpcContainersHolderMono::NpcWalkers> DeclareFields;
};

// The people of a story, who set out when their building is finished.
class BuilderNpcMono : public Engine::Component {
 public:
  Ref<Game::BuilderMono> BuilderMono;
  Ref<Engine::SplineContainer> Spline;
  std::vector<Ref<NpcControllerMono>> NpcControllers;

  void OnBuildingCompleted(int buildingIndex, bool immediately);
  void ForceCompleteNpcBehaviour(int buildingIndex) { OnBuildingCompleted(buildingIndex, true); }
  void HideNpcForHeistAndRaid() const;

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<BuilderNpcMono> fields);

 private:
  Framework::Subscription _completed;
};

// One whose tap makes actions.
struct NpcActionsData {
  Ref<NpcControllerMono> Controller;
  Ref<NpcClickHandlerMono> ClickHandler;
  std::vector<std::string> OnClickActionsIds;
  bool EnableNpcIfCompleted = false;  // stays when they can't be made any more

  using Self = NpcActionsData;
  static constexpr Members<&Self::Controller, &Self::ClickHandler, &Self::OnClickActionsIds,
                           &Self::EnableNpcIfCompleted>
      DeclareFields;
};

struct NpcActionsContainerMono : Engine::Component {
  std::vector<NpcActionsData> ActionsData;

  static constexpr Members<&NpcActionsContainerMono::ActionsData> DeclareFields;
};

}  // namespace Zendrik::Game
