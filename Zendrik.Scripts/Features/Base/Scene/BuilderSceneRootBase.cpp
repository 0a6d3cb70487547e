#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRootBase.h"

#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

void BuilderSceneRootBase::CardUpgraded(int buildingIndex, int cardIndex, int gradeIndex,
                                        bool invokePartAnimationCallback, bool afterWeaponUpgrade) {
  const int partIndex = gradeIndex - 1;
  if (partIndex < 0) return;
  Animations->Enqueue(FocusToPart(buildingIndex, cardIndex, partIndex));
  Animations->Enqueue<ActionScenario>(
      [=, this] {
        IBuilderObject& builder = AnyBuilderObject();
        const bool immediately = !dynamic_cast<Engine::Component&>(builder).IsActiveInScene();
        builder.CardUpgraded(buildingIndex, cardIndex, partIndex, immediately, invokePartAnimationCallback,
                             afterWeaponUpgrade);
      },
      true);
  Animations->Enqueue<WaitTimeScenario>(0.17f, true);
}

void BuilderSceneRootBase::BuildingCompleted(int buildingIndex) {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(InitCameraBuildingCompleteScenario(buildingIndex));
  if (auto* const camera = dynamic_cast<IProcessableObject*>(AttachedCameraSystem())) {
    sequence->Enqueue<ProcessableObjectScenario>(camera, true);
  }
  sequence->Enqueue<ActionScenario>([=, this] { AnyBuilderObject().Completed(buildingIndex, false); }, true);
  sequence->Enqueue(GetBuildingCompletedScenario(buildingIndex));
  Animations->Enqueue(sequence);
}

}  // namespace Zendrik::Game
