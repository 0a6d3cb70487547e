#include "Zendrik.Scripts/Features/Base/Cards/BuilderSceneCardsModel.h"

#include <algorithm>

#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"

namespace Zendrik::Game {

const Engine::Services<BuilderSceneCardsModel> services;

// Adds what one card builds, such as a bed. Its BuildingIndex is the number of a stage of the base, and its CardGroup
// that of a group of cards that appear together.
void BuilderSceneCardsModel::Add(std::unique_ptr<BuildingModel> model) {
  const BuildingView& view = model->BuildingView;
  SceneBuildings[view.BuildingIndex].push_back(model.get());
  GroupModels[view.CardGroup].BuildingInfos.push_back(model.get());
  _buildingModels.push_back(std::move(model));
}

void BuilderSceneCardsModel::Clear() {
  GroupModels.clear();
  SceneBuildings.clear();
  _buildingModels.clear();
}

void BuilderSceneCardsModel::UpdateFirstUnfinishedStage() {
  int stage = 0;
  while (IsBuildingFinalGrade(stage)) ++stage;
  _availableBuilding.SetValue(stage);
}

bool BuilderSceneCardsModel::IsBuildingFinalGrade(int buildingIndex) const {
  const auto found = SceneBuildings.find(buildingIndex);  // the cards of this stage of the base
  if (found == SceneBuildings.end()) return false;
  return std::ranges::all_of(found->second, [](const BuildingModel* model) { return model->Data.IsFinalGrade(); });
}

BuildingModel* BuilderSceneCardsModel::GetNextBuilding() const {
  for (const auto& model : _buildingModels) {
    if (!model->Data.IsFinalGrade()) return model.get();
  }
  return nullptr;
}

// Moves the camera to the part that the player builds next. They build each thing in the base, such as a bed, by
// upgrading its card on the screen, and each upgrade adds a part.
void BuilderSceneCardsModel::FocusToNextBuilding(BuilderSceneRoot& root) const {
  const BuildingModel* const next = GetNextBuilding();  // in the code, such a thing is a building
  if (!next) return;                                    // all of them are finished

  // The upgrade to grade 1 shows part 0, the upgrade to grade 2 shows part 1, and so on. So the present grade is also
  // the index of the next part.
  const int nextPart = next->Data.GradeIndex.Value();
  const BuildingView& card = next->BuildingView;  // the card that builds this part
  root.EnqueueFocusToPart(card.BuildingIndex, card.CardIndex, nextPart);
}

}  // namespace Zendrik::Game
