#pragma once

#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"
#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

namespace Zendrik::Shared {
struct BuilderDescription;
}

namespace Zendrik::Game {

// What shows the parts that cards buy. The part of a card's grade 1 is its part 0.
class IBuilderObject {
 public:
  virtual ~IBuilderObject() = default;
  virtual void CardUpgraded(int buildingIndex, int cardIndex, int partIndex, bool immediately,
                            bool invokePartAnimationCallback, bool afterWeaponUpgrade) = 0;
  virtual void Completed(int buildingIndex, bool immediately) = 0;
};

// The top of a scene in which something is built by cards: a base, or the workshop.
class BuilderSceneRootBase : public SceneRoot, public CameraStateMachineHolder {
 public:
  // Set by the scene's loader.
  const Shared::BuilderDescription* BuilderDescription = nullptr;
  Ref<Game::BuilderViewDescription> BuilderViewDescription;

  // All that is shown in the scene goes through it, one thing after the other. Its state ticks it.
  const std::shared_ptr<SequenceWaitCurrentScenario> Animations = std::make_shared<SequenceWaitCurrentScenario>();
  bool IsCutSceneActive = false;

  // These two add to the animations. Grade 0 has nothing to show.
  void CardUpgraded(int buildingIndex, int cardIndex, int gradeIndex, bool invokePartAnimationCallback,
                    bool afterWeaponUpgrade);
  void BuildingCompleted(int buildingIndex);

  // Each may give null.
  virtual ScenarioPtr FocusToPart(int buildingIndex, int cardIndex, int partIndex) = 0;
  virtual ScenarioPtr InitCameraBuildingCompleteScenario(int buildingIndex) = 0;
  virtual ScenarioPtr GetBuildingCompletedScenario(int buildingIndex) = 0;

 protected:
  // It is a component. While it is not active, parts are shown at once.
  virtual IBuilderObject& AnyBuilderObject() const = 0;
};

}  // namespace Zendrik::Game
