#pragma once

#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"
#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

namespace Zendrik::Shared {
struct BuilderDescription;
}

namespace Zendrik::Game {

// Shows the parts of a building or a weapon when the player upgrades a card. The first upgrade shows part 0, the second
// one shows part 1, and so on.
class IBuilderObject {
 public:
  virtual ~IBuilderObject() = default;
  // Shows a new part with an animation. If `immediately` is true, shows this part and all parts before it at once.
  // - invokePartAnimationCallback: if true, a trophy flies from the part to the player's power.
  // - afterWeaponUpgrade: true if the player comes back from the workshop. A roof that belongs to this part is then
  //   there at once, because the player has seen it before.
  virtual void CardUpgraded(int buildingIndex, int cardIndex, int partIndex, bool immediately,
                            bool invokePartAnimationCallback, bool afterWeaponUpgrade) = 0;
  // Celebrates a finished building or weapon.
  virtual void Completed(int buildingIndex, bool immediately) = 0;
};

// The component at the top of a scene in which the player builds something: the base, or a weapon in the workshop.
class BuilderSceneRootBase : public SceneRoot, public CameraStateMachineHolder {
 public:
  // BuilderDescription says what the rules know about the base, and BuilderViewDescription says how the base looks. The
  // loader of the scene sets both.
  const Shared::BuilderDescription* BuilderDescription = nullptr;
  Ref<Game::BuilderViewDescription> BuilderViewDescription;

  // Everything that the scene shows with an animation is added to this sequence, which plays one animation after the
  // other. BuilderAnimationsController and EquipAnimationsController continue the sequence in every frame, in the base
  // and in the workshop.
  const std::shared_ptr<SequenceWaitCurrentScenario> Animations = std::make_shared<SequenceWaitCurrentScenario>();
  bool IsCutSceneActive = false;

  // Shows the part that an upgrade has added, as soon as earlier animations are over. `gradeIndex` says how many
  // upgrades there have been; if it is 0, there is no part to show.
  void CardUpgraded(int buildingIndex, int cardIndex, int gradeIndex, bool invokePartAnimationCallback,
                    bool afterWeaponUpgrade);
  // Celebrates a finished building as soon as earlier animations are over.
  void BuildingCompleted(int buildingIndex);

  // CardUpgraded and BuildingCompleted play the scenarios that these functions return. FocusToPart moves the camera to
  // a new part, InitCameraBuildingCompleteScenario moves it to a finished building, and GetBuildingCompletedScenario
  // waits until the building has been celebrated. Each function may return null.
  virtual ScenarioPtr FocusToPart(int buildingIndex, int cardIndex, int partIndex) = 0;
  virtual ScenarioPtr InitCameraBuildingCompleteScenario(int buildingIndex) = 0;
  virtual ScenarioPtr GetBuildingCompletedScenario(int buildingIndex) = 0;

 protected:
  virtual IBuilderObject& BuiltObject() const = 0;  // the buildings of the base, or the weapon
};

}  // namespace Zendrik::Game
