/*
 * Opens the scene of a base for tests and drives it by hand. Open loads the look and the scene and
 * ends with Enter; then Show builds parts at once, and Pass lets time go by. Open must come first,
 * since the others use the Root that it sets.
 */
#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderLighting.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"

namespace Zendrik::Game {

// The scene of a base in place of the board, without its state and without cards.
class BaseSceneTest : public GameTest {
 protected:
  void Open(int base) {
    if (!Application) Start();
    if (Root) Get<SceneManager>().CloseSceneAndForget(_scene);
    Get<PathSceneProvider>().Root()->Deactivate();
    const auto look = Await(
        ViewDescriptionManager::GetViewDescription<BuilderViewDescription>("BUILDER_BASE_" + std::to_string(base)));
    _scene = Await(Get<SceneManager>().OpenScene({look->Scene, "test"}));
    Root = _scene.SceneInstance->Find<BuilderSceneRoot>();
    Root->BuilderViewDescription = look;
    Root->InitFeatureChecker(nullptr);
    Root->InitCameraScenario(Get<InputService>(), Get<CameraObject>());
    Root->SetInitialChestsState();
    // Enter activates the root, so it has to be inactive before. A test makes another visit in the
    // same scene with this same pair of calls.
    Root->Deactivate();
    Enter();
  }

  void Enter() {
    Root->Activate(Get<SceneStage>());
    Root->PrepareCharacters(Get<CameraObject>());
    Root->LightingDataController->SetLightingData(
        Root->BuilderViewDescription->BuilderCustomizationData->DefaultData.MinLightingData);
  }

  // At once: every card of a building up to that part.
  void Show(int building, int part = 2) {
    // Parts count from 0, so the default part 2 is the third grade.
    for (int card = 0; card < 5; ++card) Root->BuilderObject->CardUpgraded(building, card, part, true, false, false);
  }

  void Pass(double seconds) {
    for (int frames = Player.FramesOf(seconds); frames > 0; --frames) {
      // Nothing else advances these animations and the camera's states here, so each frame needs
      // both calls.
      Root->Animations->EvaluateTick();
      Player.Frames(1);
      Root->CameraStateMachine->DoUpdate();
    }
  }

  Ref<BuilderSceneRoot> Root;

 private:
  template <class T>
  T Await(Awaiter<T> task) {
    Player.WaitUntil([&] { return task.IsCompleted(); }, "a load");
    return task.GetResult();
  }

  SceneContainer _scene;
};

}  // namespace Zendrik::Game
