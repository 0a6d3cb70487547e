#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRootBase.h"

#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

// The player builds each thing, such as a bed, by upgrading its card on the screen. Queues the animations in which the
// camera moves to the new part, and the part appears. With invokePartAnimationCallback, a trophy then flies from the
// part to the player's power.
void BuilderSceneRootBase::CardUpgraded(int buildingIndex, int cardIndex, int gradeIndex,
                                        bool invokePartAnimationCallback, bool afterWeaponUpgrade) {
  const int partIndex = gradeIndex - 1;
  const bool hasPart = partIndex >= 0;
  if (!hasPart) return;  // at grade 0, nothing has been built yet

  Animations->Enqueue(FocusToPart(buildingIndex, cardIndex, partIndex));
  Animations->Enqueue<ActionScenario>(
      [=, this] {
        // While the scene is hidden, no animation can play, so the part is there at once.
        IBuilderObject& built = BuiltObject();
        const bool immediately = !dynamic_cast<Engine::Component&>(built).IsActiveInScene();
        // afterWeaponUpgrade is always false here: it only matters when the player enters the base.
        built.CardUpgraded(buildingIndex, cardIndex, partIndex, immediately, invokePartAnimationCallback,
                           afterWeaponUpgrade);
      },
      /*needWait=*/true);  // the player can't leave before this has ended

  // If the player upgrades again and again, there is a short pause between the parts.
  constexpr float pauseSeconds = 0.17f;
  Animations->Enqueue<WaitTimeScenario>(pauseSeconds, /*needWait=*/true);
}

// Celebrates a finished building or weapon. These steps are played one after the other. Until the last one has ended,
// the player can't leave: that is what needWait means.
void BuilderSceneRootBase::BuildingCompleted(int buildingIndex) {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(InitCameraBuildingCompleteScenario(buildingIndex));

  // Wait until the camera has ended its move. The camera of the workshop isn't an IProcessableObject and can't tell
  // whether it moves, so nobody waits for it.
  auto* const camera = dynamic_cast<IProcessableObject*>(AttachedCameraSystem());
  if (camera) sequence->Enqueue<ProcessableObjectScenario>(camera, /*needWait=*/true);
  sequence->Enqueue<ActionScenario>([=, this] { BuiltObject().Completed(buildingIndex, /*immediately=*/false); },
                                    /*needWait=*/true);
  sequence->Enqueue(GetBuildingCompletedScenario(buildingIndex));
  Animations->Enqueue(sequence);
}

}  // namespace Zendrik::Game
