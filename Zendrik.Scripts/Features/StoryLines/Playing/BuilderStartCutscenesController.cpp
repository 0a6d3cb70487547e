#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"

namespace Zendrik::Game {

class BuilderStartCutscenesController final : public IStateActivatable<BuilderState> {
 public:
  BuilderStartCutscenesController(Shared::IUser& user, BuilderSceneProvider& scene) : _user(user), _scene(scene) {}

  // Called when the player enters the base. It has to look as it did after the cut scenes that the player has already
  // seen there.
  Awaiter<> StateActivateAsync(CancellationToken token) override {
    const Ref<StoryCutScenesMono> cutScenes = _scene.Root()->StoryCutScenesMono;
    const std::string& builderId = _scene.Root()->BuilderDescription->Id();

    std::vector<std::string> completed;
    for (const auto& [description, isCompleted] : _user.StoryLineSteps()) {
      const auto* const step = dynamic_cast<const Shared::BuilderStoryLineStepDescription*>(&description);
      const bool belongsToBase = step && step->StoryLine == "main" && step->BuilderId == builderId;
      if (belongsToBase && isCompleted.Value()) completed.push_back(step->Id());
    }

    const auto steps = co_await ViewDescriptionManager::GetViewDescriptions<StoryLineViewDescription>(completed);
    for (const auto& [id, step] : steps) {
      // The player may have left the base in the meantime.
      if (step && cutScenes && !token.IsCancelled()) Replay(*step, *cutScenes);
      ViewDescriptionManager::Release(step);
    }
  }
  void StateDeactivate() override {}

 private:
  // Shows the base as it looks after the cut scenes of this step.
  static void Replay(const StoryLineViewDescription& step, const StoryCutScenesMono& cutScenes) {
    for (const auto& command : step.Commands) {
      const auto* const start = dynamic_cast<const IBuilderCutSceneCommand*>(command.Get());
      CutSceneControllerMono* const cutScene = start ? cutScenes.TryGet(start->CutSceneIndex()) : nullptr;
      if (cutScene) cutScene->StartByStory(/*immediately=*/true);  // only shows the end of the cut scene
    }
  }

  Shared::IUser& _user;
  BuilderSceneProvider& _scene;
};

const Services<BuilderStartCutscenesController> services;

}  // namespace Zendrik::Game
