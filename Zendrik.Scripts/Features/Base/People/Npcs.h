#pragma once

#include <optional>

#include "Engine/Animation/Animator.h"
#include "Engine/Objects/Object.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Npc/NpcClickHandlerMono.h"

// The people who live in a base. When something has been built, somebody comes, walks to a place, and stays there to
// work or to rest. How they move is in NpcBehaviours.h.
namespace Zendrik::Game {

class BuilderMono;
class BuildingAbstractPartMono;

// One person in a base.
class NpcControllerMono : public Engine::Component {
 public:
  Ref<Engine::Animator> NpcAnimator;
  int BuildingIndex = 0;                    // the stage of the base that the person belongs to
  int IdleAnimAmount = 1;                   // how many different animations the person has for resting
  float WaitAfterCompleteBuildingTime = 0;  // seconds until the person begins to walk
  int SplineIndex = 0;                      // the person's path, if this is one of the people of a story
  float MoveSpeed = 0.8f;
  bool HasActionAfterCompleteBuilding = false;  // whether the person works at the end of the path
  Ref<Engine::Object> LookBefore, LookAfter;    // what is seen of the person at rest and at work, such as a hammer

  // Gives the person a path to walk later. At its end, the person turns to the target, if there is one. If
  // `immediately` is true, the person stands at the end of the path at once.
  void PrepareSpline(Engine::Spline spline, Engine::Object* lookTarget, bool immediately);
  // Puts the person at the end of the path.
  void SetMovementComplete() const;
  // Lets the person walk to the end of their path, and work or rest there. Only the first call has an effect.
  void BuildingCompletedBehaviour(bool immediately);
  // Starts the walk, or the work at the path's end if `immediately` is true.
  void CompleteAction(bool immediately) const;
  // Chooses the next animation for resting: the first one and a random other one take turns.
  void SetRandomIdle();
  // Called by the person's animations at work and at rest. Shows what belongs to this, such as a hammer.
  void OnCompleteActionNpc() { ShowLook(true); }
  void OnIdleActionNpc() { ShowLook(false); }
  void Deactivate() const { Owner().SetActive(false); }

  void OnCreated() override;
  void OnEnabled() override;
  static void DeclareFields(Framework::Fields<NpcControllerMono> fields);
  static void DeclareMethods(Engine::Methods<NpcControllerMono> methods);

 private:
  Framework::Awaiter<> WalkAfterPause();
  void GoToEndOfPath(bool immediately) const;
  void ShowLook(bool isAfter) const;

  std::optional<Engine::Spline> _preparedSpline;
  Ref<Engine::Object> _preparedTarget;
  int _currentIdleIndex = 0;
  bool _wasInitialized = false;  // whether BuildingCompletedBehaviour was called; the person may still be on their way
  std::vector<Framework::Subscription> _idleEntered;
};

// A walker: a person who comes when a certain part of the base is built. Walkers say something when they are tapped,
// and may bring a gift.
class NpcContainerMono : public Engine::Component {
 public:
  Ref<Game::NpcControllerMono> NpcControllerMono;
  Ref<Engine::SplineContainer> NpcPath;
  Ref<Engine::Object> FinalActionDirection;  // what the walker looks at in the end
  Ref<NpcClickHandlerMono> ClickHandler;

  bool WasInitialized = false;  // whether the walker has come already

  bool IsActiveNpc() const { return NpcControllerMono->Owner().IsActiveInScene(); }
  // Shows the walker, who then walks to their place.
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

// All walkers of a base.
struct NpcContainersHolderMono : Engine::Component {
  std::vector<NpcContainersPartCouple> NpcWalkers;  // in the order of their buildings

  // Hides the walkers, and lets each come as soon as their part is built.
  void LinkNpcToBuilderPart() const;
  void HideNpcForHeistAndRaid() const;

  static constexpr Members<&NpcContainersHolderMono::NpcWalkers> DeclareFields;
};

// The people of a story. They walk to their places when all cards of their stage are finished.
class BuilderNpcMono : public Engine::Component {
 public:
  Ref<Game::BuilderMono> BuilderMono;
  Ref<Engine::SplineContainer> Spline;
  std::vector<Ref<NpcControllerMono>> NpcControllers;

  void OnBuildingCompleted(int buildingIndex, bool immediately);
  // Puts the people of a finished stage at the end of their paths.
  void ForceCompleteNpcBehaviour(int buildingIndex) { OnBuildingCompleted(buildingIndex, true); }
  void HideNpcForHeistAndRaid() const;

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<BuilderNpcMono> fields);

 private:
  Framework::Subscription _completed;
};

struct NpcActionsData {
  Ref<NpcControllerMono> Controller;
  Ref<NpcClickHandlerMono> ClickHandler;
  std::vector<std::string> OnClickActionsIds;
  bool EnableNpcIfCompleted = false;  // whether the person stays when the actions can't be carried out any more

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
